#include "scene/paths/DorvoPathFollowControl.h"

#include "core/DorvoEventEnum.h"
#include "engine/object/Finite.h"
#include "engine/paths/FunnelModifier.h"
#include "engine/scene/GetOrAdd.h"
#include "scene/OwnEvent.h"
#include "scene/paths/PathFollowerFix.h"

namespace dorvo {

void DorvoPathFollowControl::myAwake() {
    DorvoBehaviour::myAwake();
    follower_ = sceneObject().get<PathFollowerFix>();
    if (follower_) return;
    follower_ = sceneObject().add<PathFollowerFix>();
    getOrAdd<FunnelModifier>(sceneObject());
}

void DorvoPathFollowControl::moveToPos(Vector3 point) {
    if (!follower_) return;
    follower_->setDestination(point);
    follower_->canMove = true;
}

void DorvoPathFollowControl::stopMoveByJoystick() {
    if (!follower_) return;
    follower_->setDestination(PathAgent::nowhere);
    follower_->canMove = false;
}

void DorvoPathFollowControl::OnTargetReached() {
    if (follower_) sendOwnEvent(*this, DorvoEventEnum::onCompleteEvent);
}

void DorvoPathFollowControl::setMaxSpeed(float speed) {
    if (follower_) follower_->maxSpeed = finite(speed, "a speed");
}

void DorvoPathFollowControl::setPathFollowerFixGravy(Vector3 gravity) {
    if (follower_) follower_->gravity = finite(gravity, "gravity");
}

void DorvoPathFollowControl::setPathFollowerFixGroundMask(std::int32_t layers) {
    if (follower_) follower_->groundMask = layers;
}

void DorvoPathFollowControl::describe(ClassOf<DorvoPathFollowControl>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("moveToPos", &DorvoPathFollowControl::moveToPos);
    it.operation("stopMoveByJoystick", &DorvoPathFollowControl::stopMoveByJoystick);
    it.operation("OnTargetReached", &DorvoPathFollowControl::OnTargetReached);
    it.operation("setMaxSpeed", &DorvoPathFollowControl::setMaxSpeed);
    for (std::string follower : {"PathFollowerFix", "AIPathFix"}) {  // scripts know it by both names
        it.operation("get" + follower + "Script", &DorvoPathFollowControl::getPathFollowerFixScript);
        it.operation("set" + follower + "Gravy", &DorvoPathFollowControl::setPathFollowerFixGravy);
        it.operation("set" + follower + "GroundMask", &DorvoPathFollowControl::setPathFollowerFixGroundMask);
    }
    it.holds(&DorvoPathFollowControl::follower_);
}
DORVO_CLASS(DorvoPathFollowControl);

}  // namespace dorvo
