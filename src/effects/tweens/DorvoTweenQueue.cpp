#include "effects/tweens/DorvoTweenQueue.h"

#include <algorithm>
#include <utility>

#include "engine/time/Clock.h"

namespace dorvo {

void DorvoTweenQueue::addChildTween(const Ref<DorvoTweenBase>& child) {
    child->tweenIndex = static_cast<std::int32_t>(tween_a.size());
    child->addEventListener("onCompleteEvent", DorvoEvent::EventCallback(this, &DorvoTweenQueue::onChildComplete));
    tween_a.push_back(child);
}

void DorvoTweenQueue::play() {
    if (!enabled || isDispose) return;
    // An empty one finishes at once, and has nothing to repeat.
    if (tween_a.empty())
        tellComplete();
    else
        startChild(0);
}

void DorvoTweenQueue::stop() {
    DorvoTweenBase::stop();
    if (Ref<DorvoTweenBase> playing = std::exchange(currTween, nullptr)) playing->stop();
}

/// A child that is over with its first step would finish inside the callback of the one before, where nobody hears it.
void DorvoTweenQueue::startChild(std::size_t index) {
    stopWaiting();
    if (index >= tween_a.size()) return onFinishHandle();
    currTween = tween_a[index];
    if (currTween->duration > std::max(Clock::delta(), Clock::realDelta()))
        playChild(index);
    else
        waiting_ = RoutineQueue::start(playNextFrame(this, index));
}

Routine DorvoTweenQueue::playNextFrame(Ref<DorvoTweenQueue> self, std::size_t index) {
    co_await nextFrame();
    self->waiting_ = nullptr;
    if (index < self->tween_a.size())
        self->playChild(index);
    else
        self->onFinishHandle();
}

void DorvoTweenQueue::playChild(std::size_t index) {
    Ref<DorvoTweenBase> child = currTween = tween_a[index];
    child->play();
    // Passed over on the next frame, or a repeating queue of such children would never return.
    if (!child->willFinish()) waiting_ = RoutineQueue::start(playNextFrame(this, index + 1));
}

void DorvoTweenQueue::onChildComplete(DorvoEvent& event) {
    startChild(event.target.as<DorvoTweenBase>()->tweenIndex + 1);
}

void DorvoTweenQueue::describe(ClassOf<DorvoTweenQueue>& it) {
    it.extends<DorvoTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("addChildTween", &DorvoTweenQueue::addChildTween);
    it.holds(&DorvoTweenQueue::tween_a, &DorvoTweenQueue::currTween);
}
DORVO_CLASS(DorvoTweenQueue);

}  // namespace dorvo
