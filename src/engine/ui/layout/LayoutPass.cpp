#include "engine/ui/layout/LayoutPass.h"

#include <algorithm>

#include "engine/scene/World.h"
#include "engine/ui/layout/LayoutController.h"

namespace dorvo {
namespace {

std::vector<Ref<LayoutController>>& running() {
    static std::vector<Ref<LayoutController>> controllers;
    return controllers;
}
std::vector<Ref<Transform>>& marked() {
    static std::vector<Ref<Transform>> transforms;
    return transforms;
}

/// Layouts that depend on each other settle within a few rounds. Those that never do go on in the next frame.
constexpr int mostRounds = 8;

}  // namespace

void LayoutPass::add(LayoutController& controller) {
    running().emplace_back(&controller);
    ++controller.transform().layouts_;
    mark(controller.transform());
}
void LayoutPass::remove(LayoutController& controller) {
    std::erase_if(running(), [&](auto& one) { return one.behind() == &controller; });
    --controller.transform().layouts_;
    if (running().empty())
        unmark();
    else
        mark(controller.transform());
}

/// From below, a change reaches as far up as layouts stand one above the other.
void LayoutPass::mark(Transform& transform) {
    if (running().empty()) return;
    Transform* top = &transform;
    while (top->parent_ && top->parent_->layouts_ > 0) top = top->parent_;
    if (!std::exchange(top->toLayOut_, true)) marked().emplace_back(top);
}

void LayoutPass::unmark() {
    for (const Ref<Transform>& one : marked()) one->toLayOut_ = false;
    marked().clear();
}

/// Those at and below the marks, top down, since what is above decides how much room there is.
std::vector<Ref<LayoutController>> LayoutPass::takeMarked() {
    std::vector<std::pair<int, Ref<LayoutController>>> found;
    for (const Ref<LayoutController>& one : running()) {
        int depth = 0;
        bool isMarked = false;
        for (const Transform* at = &one->transform(); at; at = at->parent_) ++depth, isMarked |= at->toLayOut_;
        if (isMarked) found.emplace_back(depth, one);
    }
    unmark();
    std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.first < b.first; });
    std::vector<Ref<LayoutController>> controllers;
    for (auto& [depth, one] : found) controllers.push_back(std::move(one));
    return controllers;
}

void LayoutPass::run() {
    for (int round = 0; !marked().empty() && round < mostRounds; ++round) {
        std::vector<Ref<LayoutController>> controllers = takeMarked();
        for (int axis : {0, 1})
            for (const Ref<LayoutController>& one : controllers)
                if (one && one->isRunning()) World::guard("layout", one.behind(), [&] { one->layOut(axis); });
    }
}

}  // namespace dorvo
