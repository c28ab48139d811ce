/*
 * Holds what the tweens share: the running and reverse flags, the wait for a later frame, and the
 * link to a tweener's finish callback. A subclass's play() can call beginRun() and hand a tweener
 * to addFinish() and playFromStart(). The tweener's end then reaches onFinishHandle(), which tells
 * the listeners before it repeats or reverses.
 */
#include "effects/tweens/DorvoTweenBase.h"

#include <algorithm>
#include <utility>

#include "core/DorvoDebug.h"
#include "effects/tweeners/UITweener.h"
#include "effects/tweens/TweenValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {

void DorvoTweenBase::onMade() {
    TweenValues::onMade();
    if (beh) beh->addTween(this);
}

void DorvoTweenBase::onEnd() {
    // Stopped first, so that no waiting routine starts the tweener after the tween has ended.
    stop();
    if (beh) beh->removeTween(this);
    TweenValues::onEnd();
}

void DorvoTweenBase::stop() {
    isRunningBool = false;
    stopWaiting();
}

void DorvoTweenBase::stopWaiting() {
    // The member is emptied before the routine is stopped, so a second call finds nothing to stop.
    if (Ref<RunningRoutine> waiting = std::exchange(waiting_, nullptr)) waiting->stop();
}

void DorvoTweenBase::play() {
    stop();
    isRunningBool = true;
    reverseBool = false;
}

bool DorvoTweenBase::beginRun() {
    if (!enabled || isDispose) return false;
    // Named with its class on purpose: a virtual call would reach the override that called
    // beginRun(), and never return.
    DorvoTweenBase::play();
    return true;
}

void DorvoTweenBase::reverse() {
    // Both ends are read before either is written; otherwise one would overwrite the other.
    Vector3 start = toPos(), end = fromPos();
    setFromPos(start);
    setToPos(end);
    play();
    // Set after play(), because the base's play() clears it.
    reverseBool = true;
}

void DorvoTweenBase::repeatTween() {
    readTexts();
    play();
}

void DorvoTweenBase::onFinishHandle() {
    if (!tellComplete()) return;
    if (repeatBool)
        repeatTween();
    else if (repeatTeverseBool)
        reverse();
}

void DorvoTweenBase::stopAllTweens() { DorvoDebug::profileLog("tween current run", 0); }

void DorvoTweenBase::resetTweenMethod(UITweener& tweener) const {
    // BounceOut is the last method, with the number 5, so -1 and 6 both fall back to linear.
    bool isKnown = methodType >= 0 && methodType <= static_cast<std::int32_t>(UITweener::Method::BounceOut);
    tweener.method = isKnown ? static_cast<UITweener::Method>(methodType) : UITweener::Method::Linear;
}

void DorvoTweenBase::playFromStart(const Ref<UITweener>& tweener) {
    tweener->ResetToBeginning();
    // Takes the longer of the two frame times, whichever clock the tweener follows: with frames of
    // 0.016 seconds, a duration of 0.01 is over at once.
    bool isOverAtOnce = tweener->delay <= 0 && tweener->duration <= std::max(Clock::delta(), Clock::realDelta());
    if (!UITweener::current || !isOverAtOnce) return tweener->PlayForward();
    // Disabled for the wait, so that it isn't updated before the routine plays it.
    tweener->setEnabled(false);
    waiting_ = RoutineQueue::start(playNextFrame(this, tweener));
}

Routine DorvoTweenBase::playNextFrame(Ref<DorvoTweenBase> self, Ref<UITweener> tweener) {
    co_await nextFrame();
    // Forgotten before playing: a callback that stops this tween would otherwise stop the routine
    // that is still running it.
    self->waiting_ = nullptr;
    if (tweener) tweener->PlayForward();
}

/// For one run only: it would otherwise come back, and hear the end of a tween that was started in its callback.
void DorvoTweenBase::addFinish(const Ref<UITweener>& tweener) {
    if (!tweener) return;
    tweener->ignoreTimeScale = unscaledTime;
    tweener->SetOnFinished({this, &DorvoTweenBase::onFinishHandle}, true);
}

void DorvoTweenBase::delFinish(const Ref<UITweener>& tweener) {
    if (tweener) tweener->onFinished.clear();
}

void DorvoTweenBase::describe(ClassOf<DorvoTweenBase>& it) {
    it.extends<TweenValues>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("play", &DorvoTweenBase::play);
    it.operation("stop", &DorvoTweenBase::stop);
    it.operation("isRunning", &DorvoTweenBase::isRunning);
    it.operation("reverse", &DorvoTweenBase::reverse);
    it.operation("pause", &DorvoTweenBase::pause);
    it.operation("resume", &DorvoTweenBase::resume);
    it.operation("setUnscaledTime", &DorvoTweenBase::setUnscaledTime);
    it.function("addTween", &DorvoTweenBase::addTween);
    it.function("removeTween", &DorvoTweenBase::removeTween);
    it.function("stopAllTweens", &DorvoTweenBase::stopAllTweens);
    it.property("delay", &DorvoTweenBase::delay);
    it.property("methodType", &DorvoTweenBase::methodType);
    it.property("tweenIndex", &DorvoTweenBase::tweenIndex);
    it.holds(&DorvoTweenBase::waiting_);
}
DORVO_CLASS(DorvoTweenBase);

}  // namespace dorvo
