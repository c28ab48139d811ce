/*
 * Runs a tween through a `TweenAnimation` that it adds to its target and destroys with itself.
 * `play` stops the old run, `InitAnimTween` copies the settings to the component and builds a
 * tween, and the component plays it. An end that comes to `onFinishHandle` is told to the
 * listeners, then the run is repeated, reversed or let go. `holdOn` and `letGo` set and clear the
 * callbacks that tie the component to this object. `playingTweens` is shared by all instances, for
 * `stopAllAnimTweens`.
 */
#include "effects/wrappers/DorvoAnimTweenBase.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Platform.h"

namespace dorvo {

// With `constinit` the list is ready before the constructors of other statics run, so they could
// already use it.
constinit std::vector<Ref<TweenAnimation>> DorvoAnimTweenBase::playingTweens;

DorvoAnimTweenBase::DorvoAnimTweenBase(const Ref<SceneObject>& target, float duration) : TweenValues(target, duration) {
    // Uses `add` rather than looking for an existing one: two tweens on one target each get their
    // own component and settings.
    if (target) animTween = target->add<TweenAnimation>();
}

DorvoAnimTweenBase::~DorvoAnimTweenBase() {
    if (animTween) animTween->destroy();
}

void DorvoAnimTweenBase::holdOn() {
    if (animTween) animTween->onGone = {this, &DorvoAnimTweenBase::onTargetGone};
}

void DorvoAnimTweenBase::letGo() {
    // The callbacks stay while a run is on, while a caller may hold the tween from `GetTween`, or
    // while somebody listens.
    if (!animTween || isRunningBool || isTweenShared_ || isHeard()) return;
    const Ref<Tween>& tween = animTween->tween();
    if (tween && tween->isPlaying()) return;
    if (tween) tween->onComplete = nullptr;
    animTween->onGone = nullptr;
}

void DorvoAnimTweenBase::onTargetGone() {
    OnCompleteHandler = nullptr;
    removeAllEventListener();
}

void DorvoAnimTweenBase::onEnd() {
    if (animTween.behind()) stop();
    if (animTween) {
        // Unset first, so that destroying the component here isn't reported to `onTargetGone`.
        animTween->onGone = nullptr;
        animTween->setEnabled(false);
        animTween->destroy();
    }
    TweenValues::onEnd();
}

void DorvoAnimTweenBase::setAutoKill(bool kills) {
    // Kept here too, since `InitAnimTween` copies it to the component before each build.
    _autoKill = kills;
    if (animTween) animTween->autoKill = kills;
}

Ref<Tween> DorvoAnimTweenBase::build(TweenAnimation::Kind kind) {
    animTween->kind = kind;
    animTween->endValue = toPos();
    // Named with its class so that the call stays here: an override of `InitAnimTween` that calls
    // `build` would otherwise come back to itself.
    Ref<Tween> tween = DorvoAnimTweenBase::InitAnimTween();
    // Replaces the `OnCompleteHandler` that `InitAnimTween` has just set, so that the end arrives
    // at `onFinishHandle`.
    if (tween) tween->onComplete = {this, &DorvoAnimTweenBase::onFinishHandle};
    return tween;
}

Ref<Tween> DorvoAnimTweenBase::InitAnimTween() {
    animTween->autoPlay = autoPlay;
    animTween->autoKill = _autoKill;
    animTween->duration = duration;
    holdOn();
    Ref<Tween> tween = animTween->build();
    if (!tween) return nullptr;
    tween->onComplete = OnCompleteHandler;
    // Ease and loops are set on the tween, not on the component, so each newly built one needs
    // them again.
    tween->ease = easeType;
    tween->loops = loopNum;
    return tween;
}

Ref<Tween> DorvoAnimTweenBase::GetTween() {
    Ref<Tween> tween = InitAnimTween();
    // Keeps `letGo` from clearing the callbacks of a tween that the caller now has; the next
    // `play` resets it.
    isTweenShared_ = true;
    return tween;
}

void DorvoAnimTweenBase::play() {
    // Must come before the flags, because it clears `isRunningBool`; it may also drop `onGone`,
    // which `InitAnimTween` sets again.
    stop();
    isTweenShared_ = reverseBool = false;
    isRunningBool = true;
    InitAnimTween();
    animTween->play();
}

void DorvoAnimTweenBase::stop() {
    isRunningBool = false;
    if (isDispose && !animTween) return;
    animTween->kill();
    removeAnimTween(animTween);
    letGo();
}

void DorvoAnimTweenBase::pause() {
    if (animTween) animTween->pause();
}

void DorvoAnimTweenBase::resume() {
    if (!animTween) return;
    // An earlier `letGo` may have cleared the callbacks, so they are restored before the restart.
    // A completion handler that is still there is kept.
    holdOn();
    const Ref<Tween>& tween = animTween->tween();
    if (tween && !tween->isKilled() && !tween->onComplete)
        tween->onComplete = {this, &DorvoAnimTweenBase::onFinishHandle};
    resetTweenMethod(animTween);
}

void DorvoAnimTweenBase::resetTweenMethod(const Ref<TweenAnimation>& animation) {
    if (animation) animation->restart();
}

void DorvoAnimTweenBase::repeatTween() {
    // Takes in a text that a listener has set at the end of the last run; a wrong one fails before
    // `play` changes anything.
    readTexts();
    play();
}

void DorvoAnimTweenBase::onFinishHandle() {
    // A listener may have ended this tween or its target; then nothing more is touched.
    if (!tellComplete()) return;
    // With both flags set, the plain repeat wins.
    if (repeatBool)
        repeatTween();
    else if (repeatTeverseBool)
        reverse();
    // After `repeatTween` the run is on again and this returns at once; with no further run it
    // frees the callbacks.
    letGo();
}

void DorvoAnimTweenBase::addAnimTween(const Ref<TweenAnimation>& animation) {
    removeAnimTween(nullptr);  // those that were destroyed
    // Listed once however often it is added, so `stopAllAnimTweens` kills it once.
    if (animation && std::ranges::count(playingTweens, animation) == 0) playingTweens.push_back(animation);
}

void DorvoAnimTweenBase::removeAnimTween(const Ref<TweenAnimation>& animation) { std::erase(playingTweens, animation); }

void DorvoAnimTweenBase::stopAllAnimTweens() {
    DorvoDebug::profileLog("tween current run", static_cast<std::int32_t>(playingTweens.size()));
    // The list is emptied before the loop, so that a change to `playingTweens` during a `kill`
    // can't upset the iteration.
    for (const Ref<TweenAnimation>& animation : std::exchange(playingTweens, {})) {
        if (animation && Platform::isEditor())
            DorvoDebug::profileLog("goNmae:" + animation->owner()->name() + "tween ",
                                   static_cast<std::int32_t>(animation->kind));
        animation->kill();
    }
}

void DorvoAnimTweenBase::describe(ClassOf<DorvoAnimTweenBase>& it) {
    it.extends<TweenValues>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("play", &DorvoAnimTweenBase::play);
    it.operation("stop", &DorvoAnimTweenBase::stop);
    it.operation("pause", &DorvoAnimTweenBase::pause);
    it.operation("resume", &DorvoAnimTweenBase::resume);
    it.operation("reverse", &DorvoAnimTweenBase::reverse);
    it.operation("setUnscaledTime", &DorvoAnimTweenBase::setUnscaledTime);
    it.operation("GetTween", &DorvoAnimTweenBase::GetTween);
    it.function("addAnimTween", &DorvoAnimTweenBase::addAnimTween);
    it.function("removeAnimTween", &DorvoAnimTweenBase::removeAnimTween);
    it.function("stopAllAnimTweens", &DorvoAnimTweenBase::stopAllAnimTweens);
    it.property("animTween", &DorvoAnimTweenBase::animTween);
    it.property("easeType", &DorvoAnimTweenBase::easeType);
    it.property("loopNum", &DorvoAnimTweenBase::loopNum);
    it.property("autoPlay", &DorvoAnimTweenBase::autoPlay);
    // Goes through a setter, unlike `easeType` or `loopNum`, so that a change reaches the
    // component at once and not just at the next build.
    it.property("autoKill", &DorvoAnimTweenBase::autoKill, &DorvoAnimTweenBase::setAutoKill);
    it.property("OnCompleteHandler", &DorvoAnimTweenBase::OnCompleteHandler);
    it.property("isPlayForward", &DorvoAnimTweenBase::isPlayForward);
    it.property("fromAnchor", &DorvoAnimTweenBase::fromAnchor);
    it.property("component", &DorvoAnimTweenBase::component);
    it.variable("playingTweens", &DorvoAnimTweenBase::playingTweens);
}
DORVO_CLASS(DorvoAnimTweenBase);

}  // namespace dorvo
