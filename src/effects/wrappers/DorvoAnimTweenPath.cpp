#include "effects/wrappers/DorvoAnimTweenPath.h"

#include <utility>

namespace dorvo {

void DorvoAnimTweenPath::play() {
    if (core_) core_->kill();  // two would pull at the target
    core_ = tweenOf(&target->transform(), duration);
    core_->ease = easeType;
    core_->onComplete = {this, &DorvoAnimTweenPath::onFinishHandle};
    core_->play();
}

void DorvoAnimTweenPath::pause() {
    if (core_) core_->pause();
}

void DorvoAnimTweenPath::resume() {
    if (core_) core_->playBackwards();
}

void DorvoAnimTweenPath::playForward() {
    if (core_) core_->playForward();
}

void DorvoAnimTweenPath::onFinishHandle() {
    DorvoAnimTweenBase::onFinishHandle();
    if (onFinish) onFinish();
}

void DorvoAnimTweenPath::onEnd() {
    if (Ref<Tween> last = std::exchange(core_, nullptr)) last->kill();
    onFinish = nullptr;
    DorvoAnimTweenBase::onEnd();
}

void DorvoAnimTweenPath::describe(ClassOf<DorvoAnimTweenPath>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("playForward", &DorvoAnimTweenPath::playForward);
    it.property("waypoints", &DorvoAnimTweenPath::waypoints);
    it.property("pathType", &DorvoAnimTweenPath::type);
    it.property("pathMode", &DorvoAnimTweenPath::mode);
    it.property("pathResolution", &DorvoAnimTweenPath::resolution);
    it.property("isClosedPath", &DorvoAnimTweenPath::isClosed);
    it.property("orientType", &DorvoAnimTweenPath::orientation);
    it.property("lookAhead", &DorvoAnimTweenPath::lookAhead);
    it.property("lookAtPosition", &DorvoAnimTweenPath::lookAt);
    it.property("onFinish", &DorvoAnimTweenPath::onFinish);
    it.property("pathColor", &DorvoAnimTweenPath::pathColor);
    it.property("delay", &DorvoAnimTweenPath::delay);
    it.property("assignForwardAndUp", &DorvoAnimTweenPath::assignForwardAndUp);
    it.property("lookAtTransform", &DorvoAnimTweenPath::lookAtTransform);
    it.holds(&DorvoAnimTweenPath::core_);
}
DORVO_CLASS(DorvoAnimTweenPath);

}  // namespace dorvo
