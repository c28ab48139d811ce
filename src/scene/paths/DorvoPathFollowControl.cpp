/*
 * Steers a role by way of the path follower on the same object. myAwake() finds or adds that
 * follower, and the other methods pass destinations, speed, gravity and ground layers on to it. On
 * arrival the follower calls OnTargetReached() here, which sends the event to the listeners. Until
 * there is a follower, calls are dropped, not stored for later.
 */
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
    m_path_follower = sceneObject().get<PathFollowerFix>();
    // A follower that is already on the object is used as it is. The funnel modifier is added only
    // along with a new follower.
    if (m_path_follower) return;
    m_path_follower = sceneObject().add<PathFollowerFix>();
    getOrAdd<FunnelModifier>(sceneObject());
}

void DorvoPathFollowControl::moveToPos(Vector3 point) {
    if (!m_path_follower) return;
    m_path_follower->setDestination(point);
    // stopMoveByJoystick() clears this flag, so each new order to move has to set it again.
    m_path_follower->canMove = true;
}

void DorvoPathFollowControl::stopMoveByJoystick() {
    if (!m_path_follower) return;
    // Clearing the flag alone would leave the old destination in place, and the role could head
    // for it once movement is allowed again.
    m_path_follower->setDestination(PathAgent::nowhere);
    m_path_follower->canMove = false;
}

// Also open to scripts, which can thereby announce an arrival themselves.
void DorvoPathFollowControl::OnTargetReached() {
    if (m_path_follower) sendOwnEvent(*this, DorvoEventEnum::onCompleteEvent);
}

void DorvoPathFollowControl::setMaxSpeed(float speed) {
    if (m_path_follower) m_path_follower->maxSpeed = finite(speed, "a speed");
}

void DorvoPathFollowControl::setPathFollowerFixGravy(Vector3 gravity) {
    if (m_path_follower) m_path_follower->gravity = finite(gravity, "gravity");
}

void DorvoPathFollowControl::setPathFollowerFixGroundMask(std::int32_t layers) {
    if (m_path_follower) m_path_follower->groundMask = layers;
}

void DorvoPathFollowControl::describe(ClassOf<DorvoPathFollowControl>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("moveToPos", &DorvoPathFollowControl::moveToPos);
    it.operation("stopMoveByJoystick", &DorvoPathFollowControl::stopMoveByJoystick);
    it.operation("OnTargetReached", &DorvoPathFollowControl::OnTargetReached);
    it.operation("setMaxSpeed", &DorvoPathFollowControl::setMaxSpeed);
    // Each pass builds three names, such as "getPathFollowerFixScript" and "getAIPathFixScript",
    // so both sets lead to the same methods. The loop variable is a std::string so that + joins
    // the text.
    for (std::string follower : {"PathFollowerFix", "AIPathFix"}) {  // scripts know it by both names
        it.operation("get" + follower + "Script", &DorvoPathFollowControl::getPathFollowerFixScript);
        it.operation("set" + follower + "Gravy", &DorvoPathFollowControl::setPathFollowerFixGravy);
        it.operation("set" + follower + "GroundMask", &DorvoPathFollowControl::setPathFollowerFixGroundMask);
    }
    it.holds(&DorvoPathFollowControl::m_path_follower);
}
DORVO_CLASS(DorvoPathFollowControl);

}  // namespace dorvo
