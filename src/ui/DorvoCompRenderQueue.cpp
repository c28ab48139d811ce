#include "ui/DorvoCompRenderQueue.h"

#include "app/GameMain.h"
#include "engine/scene/World.h"
#include "ui/widgets/DorvoText.h"

namespace dorvo {
namespace {

void applyVisibility(DorvoBehaviour& behaviour) { behaviour.checkVisbileFromQueue(); }
void applyText(DorvoBehaviour& text) { static_cast<DorvoText&>(text).setTextFromQueue(); }
void hookUp(DorvoBehaviour& component) { static_cast<DorvoComponent&>(component).callMouseEvent(); }

}  // namespace

DorvoCompRenderQueue::Queue DorvoCompRenderQueue::visibility_;
DorvoCompRenderQueue::Queue DorvoCompRenderQueue::texts_;
DorvoCompRenderQueue::Queue DorvoCompRenderQueue::mouseEvents_;

void DorvoCompRenderQueue::setUpdateTotal(std::int32_t visibility, std::int32_t texts, std::int32_t mouseEvents) {
    visibility_.total = visibility;
    texts_.total = texts;
    mouseEvents_.total = mouseEvents;
}

void DorvoCompRenderQueue::add(const Ref<DorvoBehaviour>& behaviour) { visibility_.push(behaviour, applyVisibility); }
void DorvoCompRenderQueue::t_add(const Ref<DorvoText>& text) { texts_.push(text, applyText); }

void DorvoCompRenderQueue::c_add(const Ref<DorvoComponent>& component) {
    if (GameMain::Instance())
        mouseEvents_.push(component, hookUp);
    else if (component)
        component->callMouseEvent();  // nobody steps the queue yet
}

void DorvoCompRenderQueue::Update() {
    visibility_.apply(applyVisibility);
    texts_.apply(applyText);
    mouseEvents_.apply(hookUp);
}

void DorvoCompRenderQueue::empty() {
    for (Queue* queue : {&visibility_, &texts_, &mouseEvents_}) queue->waiting.clear(), queue->ids.clear();
    isInUse_ = false;
}

void DorvoCompRenderQueue::Queue::push(const Ref<DorvoBehaviour>& behaviour, Step step) {
    if (!behaviour || behaviour->hasEnded()) return;
    if (total == -1) return step(*behaviour);
    if (!std::exchange(isInUse_, true)) Object::atEnd(&empty);
    if (ids.insert(behaviour->behCacheId()).second) waiting.push_back(behaviour);
}

/// Dead objects leave the queue without counting against the budget. What the steps add waits for the next frame.
void DorvoCompRenderQueue::Queue::apply(Step step) {
    std::int32_t applied = 0;
    for (std::size_t left = waiting.size(); left > 0 && !waiting.empty() && applied < total; --left) {
        Ref<DorvoBehaviour> next = std::move(waiting.front());
        waiting.pop_front();
        DorvoBehaviour& behaviour = *next.behind();
        ids.erase(behaviour.behCacheId());
        if (behaviour.hasEnded()) continue;
        ++applied;
        World::guard("render queue", &behaviour, [&] { step(behaviour); });
    }
}

}  // namespace dorvo
