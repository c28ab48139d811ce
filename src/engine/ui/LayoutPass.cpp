#include "engine/ui/LayoutPass.h"

#include <algorithm>

#include "engine/scene/World.h"
#include "engine/ui/LayoutController.h"

namespace dorvo {
namespace {

/// The running ones.
std::vector<Ref<LayoutController>>& controllers() {
    static std::vector<Ref<LayoutController>> all;
    return all;
}

int depthOf(const Transform& transform) {
    int depth = 0;
    for (Ref<Transform> above = transform.parent(); above; above = above->parent()) ++depth;
    return depth;
}

/// Layouts that depend on each other settle within a few rounds. Those that never do go on in the next frame.
constexpr int mostRounds = 8;

}  // namespace

void LayoutPass::add(const Ref<LayoutController>& controller) { controllers().push_back(controller); }
void LayoutPass::remove(const Ref<LayoutController>& controller) {
    std::erase_if(controllers(), [&](auto& one) { return one.behind() == controller.behind(); });
}

void LayoutPass::run() {
    static std::uint32_t asOf = 0;
    if (!marked_ && asOf == World::changes()) return;
    asOf = World::changes();
    layOut(nullptr);
}

void LayoutPass::runNow(RectTransform& rect) {
    layOut(&rect);
    mark();  // what is above may have to follow
}

/// Top down, since what is above decides how much room there is.
void LayoutPass::layOut(const Transform* below) {
    std::vector<std::pair<int, Ref<LayoutController>>> order;
    for (const Ref<LayoutController>& one : controllers())
        if (!below || &one->transform() == below || one->transform().isBelow(*below))
            order.emplace_back(depthOf(one->transform()), one);
    std::stable_sort(order.begin(), order.end(), [](auto& a, auto& b) { return a.first < b.first; });
    int rounds = 0;
    do {
        marked_ = false;
        for (int axis : {0, 1})
            for (auto& [depth, one] : order)
                if (one && one->isRunning()) World::guard("layout", one.behind(), [&] { one->layOut(axis); });
    } while (marked_ && ++rounds < mostRounds);
}

}  // namespace dorvo
