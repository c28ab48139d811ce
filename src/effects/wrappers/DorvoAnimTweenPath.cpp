/*
 * Runs its own tween, `core`, along the points instead of one from the base's `InitAnimTween`.
 * `play` builds it anew each time, while `pause`, `resume` and `playForward` steer the one there
 * is and do nothing when there is none. Completion goes through `onFinishHandle` to the base first
 * and then to `onFinish`.
 */
#include "effects/wrappers/DorvoAnimTweenPath.h"

#include <utility>

namespace dorvo {

void DorvoAnimTweenPath::play() {
    if (core) core->kill();  // two would pull at the target
    holdOn();
    isRunningBool = true;
    core = tweenOf(&target->transform(), duration);
    core->ease = easeType;
    core->onComplete = {this, &DorvoAnimTweenPath::onFinishHandle};
    core->play();
}

void DorvoAnimTweenPath::pause() {
    if (core) core->pause();
}

void DorvoAnimTweenPath::resume() {
    if (core) core->playBackwards();
}

void DorvoAnimTweenPath::playForward() {
    if (core) core->playForward();
}

void DorvoAnimTweenPath::onFinishHandle() {
    DorvoAnimTweenBase::onFinishHandle();
    // This stays last, since the one who is called may dispose of this object, as
    // `DorvoAnimTweenBezier2D` does.
    if (onFinish) onFinish();
}

void DorvoAnimTweenPath::onTargetGone() {
    // `core` is emptied before `kill()`, so whatever is called from there finds no tween, and a
    // second pass through here, as from `onEnd`, kills nothing twice.
    if (Ref<Tween> last = std::exchange(core, nullptr)) last->kill();
    onFinish = nullptr;
    DorvoAnimTweenBase::onTargetGone();
}

void DorvoAnimTweenPath::onEnd() {
    // Named with its class, so this version runs even if a subclass overrides it.
    DorvoAnimTweenPath::onTargetGone();
    DorvoAnimTweenBase::onEnd();
}

void DorvoAnimTweenPath::describe(ClassOf<DorvoAnimTweenPath>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("playForward", &DorvoAnimTweenPath::playForward);
    it.property("waypoints", &DorvoAnimTweenPath::waypoints);
    it.property("pathType", &DorvoAnimTweenPath::pathType);
    it.property("pathMode", &DorvoAnimTweenPath::pathMode);
    it.property("pathResolution", &DorvoAnimTweenPath::pathResolution);
    it.property("isClosedPath", &DorvoAnimTweenPath::isClosedPath);
    it.property("orientType", &DorvoAnimTweenPath::orientType);
    it.property("lookAhead", &DorvoAnimTweenPath::lookAhead);
    it.property("lookAtPosition", &DorvoAnimTweenPath::lookAtPosition);
    it.property("onFinish", &DorvoAnimTweenPath::onFinish);
    it.property("pathColor", &DorvoAnimTweenPath::pathColor);
    it.property("delay", &DorvoAnimTweenPath::delay);
    it.property("assignForwardAndUp", &DorvoAnimTweenPath::assignForwardAndUp);
    it.property("lookAtTransform", &DorvoAnimTweenPath::lookAtTransform);
    it.holds(&DorvoAnimTweenPath::core);
}
DORVO_CLASS(DorvoAnimTweenPath);

}  // namespace dorvo
