#include "ui/DorvoCompRenderQueue.h"

#include "core/DorvoBehaviour.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

void applyVisibility(DorvoBehaviour& behaviour) { behaviour.checkVisbileFromQueue(); }

}  // namespace

DorvoCompRenderQueue::Queue DorvoCompRenderQueue::visibility_;
DorvoCompRenderQueue::Queue DorvoCompRenderQueue::texts_;
DorvoCompRenderQueue::Queue DorvoCompRenderQueue::mouseEvents_;

void DorvoCompRenderQueue::setUpdateTotal(std::int32_t visibility, std::int32_t texts, std::int32_t mouseEvents) {
    visibility_.total = visibility;
    texts_.total = texts;
    mouseEvents_.total = mouseEvents;
}

void DorvoCompRenderQueue::add(const Ref<DorvoBehaviour>& behaviour) {
    if (visibility_.total == -1) applyVisibility(*behaviour);
    else visibility_.push(behaviour);
}
void DorvoCompRenderQueue::t_add(const Ref<DorvoText>&) { log::notBuiltYet("DorvoText"); }
void DorvoCompRenderQueue::c_add(const Ref<DorvoComponent>&) { log::notBuiltYet("DorvoComponent"); }

void DorvoCompRenderQueue::Update() { visibility_.apply(applyVisibility); }

void DorvoCompRenderQueue::Queue::push(const Ref<DorvoBehaviour>& behaviour) {
    if (places.emplace(behaviour->behCacheId(), waiting.size()).second) waiting.push_back(behaviour);
}

/// Dead objects leave the queue without counting against the frame's budget.
void DorvoCompRenderQueue::Queue::apply(void (*step)(DorvoBehaviour&)) {
    if (waiting.empty() || total <= 0) return;
    std::size_t taken = 0;
    for (std::int32_t living = 0; taken < waiting.size() && living < total; ++taken)
        if (!waiting[taken].behind()->isDispose && !waiting[taken].behind()->destroyFromSys) ++living;
    std::vector<Ref<DorvoBehaviour>> now(waiting.begin(), waiting.begin() + taken);
    waiting.erase(waiting.begin(), waiting.begin() + taken);
    places.clear();
    for (std::size_t i = 0; i < waiting.size(); ++i) places[waiting[i].behind()->behCacheId()] = i;
    for (const Ref<DorvoBehaviour>& behaviour : now)
        World::guard("render queue", behaviour.behind(), [&] { step(*behaviour.behind()); });
}

}  // namespace dorvo
