/*
 * Moves a target in one of two ways. The plain way passes both ends to a `TweenPosition` and
 * leaves the rest to `DrivingTween`. An entrance waits a tenth of a second in `enterSoon`, then
 * `enter` notes where the target rests and slides it there from the offset. `cacheCompPos` lasts
 * from one entrance to the next, and `entering_` holds the wait so that `stop` can cancel it.
 */
#include "effects/tweens/DorvoTweenMove.h"

#include <utility>

namespace dorvo {

void DorvoTweenMove::setUp(TweenPosition& tweener) {
    tweener.from = fromPos();
    tweener.to = toPos();
    tweener.delay = delay;
    tweener.worldSpace = worldSpace;
}

void DorvoTweenMove::play() {
    if (!fromAnchor) return DrivingTween::play();
    if (!beginRun() || !target) return;
    delFinish(posTween);
    // A replay may find the target partway along, so it goes back to its place for the wait.
    if (cacheCompPos != Vector3(0)) target->transform().setLocalPosition(cacheCompPos);
    entering_ = RoutineQueue::start(enterSoon(this));
}

Routine DorvoTweenMove::enterSoon(Ref<DorvoTweenMove> self) {
    co_await seconds(0.1);
    // Cleared before `enter`, whose `stop` would otherwise stop the very routine that is running
    // it.
    self->entering_ = nullptr;
    self->enter();
}

void DorvoTweenMove::enter() {
    if (!target) return stop();
    // One that rests at zero can't say so by `cacheCompPos`, and may be on its way there.
    bool isOnItsWay = posTween && posTween->isEnabled() && posTween->to == Vector3(0);
    if (cacheCompPos == Vector3(0) && !isOnItsWay) cacheCompPos = target->transform().localPosition();
    setToPos(cacheCompPos);
    takeTweener();
    // Resting at (100, 50, 0) with an `offsetX` of -300, it starts at (-200, 50, 0).
    posTween->from = cacheCompPos + Vector3(offsetX, offsetY, 0);
    posTween->to = toPos();
    startTweener();
}

void DorvoTweenMove::stop() {
    if (Ref<RunningRoutine> waiting = std::exchange(entering_, nullptr)) waiting->stop();
    if (fromAnchor)
        DorvoTweenBase::stop();
    else
        DrivingTween::stop();
}

void DorvoTweenMove::setUnscaledTime() {
    DrivingTween::setUnscaledTime();
    if (posTween) posTween->ignoreTimeScale = false;
}

void DorvoTweenMove::onFinishHandle() {
    if (!fromAnchor && posTween) posTween->SetCurrentValueToEnd();
    DrivingTween::onFinishHandle();
}

void DorvoTweenMove::describe(ClassOf<DorvoTweenMove>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
    it.property("worldSpace", &DorvoTweenMove::worldSpace);
    it.property("fromAnchor", &DorvoTweenMove::fromAnchor);
    it.property("offsetX", &DorvoTweenMove::offsetX);
    it.property("offsetY", &DorvoTweenMove::offsetY);
    it.property("cacheCompPos", &DorvoTweenMove::cacheCompPos);
    it.holds(&DorvoTweenMove::entering_);
}
DORVO_CLASS(DorvoTweenMove);

}  // namespace dorvo
