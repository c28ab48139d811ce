/*
 * Turns a model by sideways dragging and reports a tap as an app event. UseRaycastHit chooses
 * where a press comes from: stage events, checked with a ray into the scene, or the pointer events
 * of the widget itself. Both ways meet in beginPress, followPointer and endPress, which share the
 * press flag and the pointer positions. Each movement is measured from the last position followed,
 * so no piece of the way is counted twice.
 */
#include "scene/models/DorvoModelRotation.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Image.h"
#include "ui/UICamera.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

constexpr float tapReach = 10;  // pixels
constexpr float rayReach = 1000;

bool isUnderModalMask() { return DorvoPopupwinManager::Instance()->getTextureVisbile(); }

Ref<Collider> colliderUnderPointer() {
    const Ref<Camera>& camera = DorvoCore::popSceneCam;
    if (!camera) return nullptr;
    // The ray meets only layers that this camera draws. A miss gives null, as does a missing
    // camera.
    return Physics::raycast(camera->screenToRay(Input::mousePosition()), rayReach, camera->cullingMask).collider;
}

}  // namespace

void DorvoModelRotation::onStart() {
    DorvoShowCompBase::onStart();
    // In widget mode nothing is registered here; setRotObj does that once there is a model.
    if (!UseRaycastHit) return;
    if (Image* image = sceneObject().get<Image>()) image->setEnabled(false);  // or it would catch the pointer
    enabledStateMouseEvent(true);
}

void DorvoModelRotation::setRotObj(const Ref<SceneObject>& model) {
    if (hasEnded()) return;
    targetModel = model;
    // A null model takes the stage listeners off again.
    enabledStateMouseEvent(static_cast<bool>(model));
    if (model) _createEventDownUpOut();
}

void DorvoModelRotation::enabledStateMouseEvent(bool enabled) {
    // Adding and removing build the same sign from the component's id, so a removal names this
    // instance's own listeners.
    std::string sign = "DorvoModelRotation" + std::to_string(behCacheId());
    if (enabled) {
        listenerAppEvent(DorvoEventEnum::stageLeftMouseDownEvent, {this, &DorvoModelRotation::onStageDown}, sign);
        listenerAppEvent(DorvoEventEnum::stageLeftMouseUpEvent, {this, &DorvoModelRotation::onStageUp}, sign);
    } else {
        removeAppEvent(DorvoEventEnum::stageLeftMouseDownEvent, {this, &DorvoModelRotation::onStageDown}, sign);
        removeAppEvent(DorvoEventEnum::stageLeftMouseUpEvent, {this, &DorvoModelRotation::onStageUp}, sign);
    }
}

// A press on the model ------------------------------------------------------------------------------------------------

void DorvoModelRotation::onStageDown(DorvoEvent&) {
    if (!UseRaycastHit || (bCameraHoveredCheck && UICamera::hoveredObject) || isUnderModalMask()) return;
    Ref<Collider> collider = colliderUnderPointer();
    if (!collider) return;
    std::string name = collider->sceneObject().name();
    // Sent at the press for whatever collider was hit, with its name. Only a name containing
    // "body" goes on to start a drag, so a tap there brings a second event, without a name, at the
    // release.
    if (dispatchClickModel) sendAppEvent(create<DorvoEvent>(DorvoEventEnum::ModelClientEvent, name));
    if (name.find("body") != name.npos) beginPress();
}

void DorvoModelRotation::onUpdate() {
    if (!UseRaycastHit) return;
    // The stage says nothing of a release while input is disabled, and the model would follow the mouse for good.
    if (!Input::isHeld(0) && !Input::isReleased(0)) m_isPress = false;
    // Asked in each frame, as stage events tell only of press and release, not of movement.
    followPointer();
}

void DorvoModelRotation::onStageUp(DorvoEvent&) {
    // onUpdate keeps the press alive in the frame of the release, so it can still be found here. A
    // press that was dropped there ends without a tap.
    if (!UseRaycastHit || !m_isPress) return;
    endPress();
    if (endedWhereItBegan()) sendAppEvent(DorvoEventEnum::ModelClientEvent);
}

// A press on the widget -----------------------------------------------------------------------------------------------

void DorvoModelRotation::onPress(BaseEventData&) {
    if (UseRaycastHit || isUnderModalMask()) return;
    m_mouseUpNeedSendEvent = true;
    beginPress();
}

void DorvoModelRotation::onMouseMove(BaseEventData&) {
    followPointer();
    // Leaving the reach once is enough: a drag that returns to its start is still no tap. The ray
    // mode compares only the two ends.
    if (!UseRaycastHit && glm::distance(Input::mousePosition(), pressedAt_) > tapReach) m_mouseUpNeedSendEvent = false;
}

void DorvoModelRotation::onRelease(BaseEventData&) {
    if (UseRaycastHit) return;
    // Read before endPress clears it.
    bool wasPressed = m_isPress;
    endPress();
    m_mouseUpNeedSendEvent &= wasPressed;  // a press that didn't count is no tap, whatever the one before was
    if (onClickHandleImpl()) sendAppEvent(DorvoEventEnum::ModelClientEvent);
}

bool DorvoModelRotation::onClickHandleImpl() { return m_mouseUpNeedSendEvent && endedWhereItBegan(); }

// Both ----------------------------------------------------------------------------------------------------------------

void DorvoModelRotation::beginPress() {
    m_isPress = true;
    // Both points start at the pointer, so the model doesn't jump by the distance from an earlier
    // drag.
    pressedAt_ = followedTo_ = Input::mousePosition();
}

void DorvoModelRotation::endPress() {
    // Comes first because endedWhereItBegan reads it, while the press flag falls last because
    // followPointer does nothing without it.
    releasedAt_ = Input::mousePosition();
    // The test also keeps out a release reported at the origin: after a press at x 500 it would
    // otherwise turn the model by up to 500 degrees.
    if (!endedWhereItBegan()) followPointer();  // the last piece of the way
    m_isPress = false;
}

/// Some devices put the pointer at the origin when the finger is gone.
bool DorvoModelRotation::endedWhereItBegan() const {
    // The limit itself still counts: from (300, 200) to (306, 208) is exactly 10 pixels, and so a
    // tap.
    return releasedAt_ == Vector2(0) || glm::distance(releasedAt_, pressedAt_) <= tapReach;
}

void DorvoModelRotation::followPointer() {
    if (!EnableRot || !m_isPress || !targetModel) return;
    float way = Input::mousePosition().x - followedTo_.x;
    followedTo_ = Input::mousePosition();
    if (way == 0) return;
    // The direction picks which field supplies x and z. Its y is overwritten, in the field itself,
    // at one degree per pixel: 15 pixels to the right give -15.
    Vector3& turn = way > 0 ? speed2 : speed1;
    turn.y = -way;
    Transform& model = targetModel->transform();
    // Multiplying on the right turns the model about its own axes. Normalizing keeps rounding
    // errors from building up over many small turns.
    model.setLocalRotation(glm::normalize(model.localRotation() * fromEulerAngles(turn)));
}

void DorvoModelRotation::describe(ClassOf<DorvoModelRotation>& it) {
    it.extends<DorvoShowCompBase>();
    it.field("targetModel", &DorvoModelRotation::targetModel);
    it.field("UseRaycastHit", &DorvoModelRotation::UseRaycastHit);
    it.field("EnableRot", &DorvoModelRotation::EnableRot);
    it.field("bCameraHoveredCheck", &DorvoModelRotation::bCameraHoveredCheck);
    // The names with an underscore reach the same members as the plain ones above.
    it.property("_UseRaycastHit", &DorvoModelRotation::UseRaycastHit);
    it.property("_EnableRot", &DorvoModelRotation::EnableRot);
    it.property("_bCameraHoveredCheck", &DorvoModelRotation::bCameraHoveredCheck);
    it.field("dispatchClickModel", &DorvoModelRotation::dispatchClickModel);
    it.field("speed1", &DorvoModelRotation::speed1);
    it.field("speed2", &DorvoModelRotation::speed2);
    it.operation("onStart", &DorvoModelRotation::onStart);
    it.operation("onUpdate", &DorvoModelRotation::onUpdate);
    it.operation("setRotObj", &DorvoModelRotation::setRotObj);
    it.operation("enabledStateMouseEvent", &DorvoModelRotation::enabledStateMouseEvent);
}
DORVO_CLASS(DorvoModelRotation);

}  // namespace dorvo
