/*
 * Turns an object by the angle that the pointer has gone around its middle since the press. A
 * press on a handle stores the rotation and the pointer's angle, and each frame of holding works
 * from these two, not from the frame before, so small errors don't add up. Release or disabling
 * lets go.
 */
#include "ui/widgets/controls/DorvoRotationCircle.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>

#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "ui/DorvoInputManager.h"

namespace dorvo {

void DorvoRotationCircle::onStart() { originalRotation_ = transform().rotation(); }

void DorvoRotationCircle::onUpdate() {
    if (DorvoInputManager::GetLeftMouseDown()) {
        const Ref<SceneObject> pressed = DorvoInputManager::OnePointColliderObject();
        // A press elsewhere also clears the grip.
        act_ = pressed && isHandle(pressed->name());
        if (act_) grab();
    } else if (DorvoInputManager::GetLeftMouseUp()) {
        act_ = false;
    } else if (act_ && DorvoInputManager::GetLeftMouseDowning()) {
        follow();
    }
}

bool DorvoRotationCircle::isHandle(const std::string& name) const {
    // Its own name must match in full, the others in part: "qcard" accepts "qcard_3". An empty
    // entry in maskNames would accept every name.
    return name == sceneObject().name() ||
           std::ranges::any_of(maskNames, [&](const std::string& piece) { return name.find(piece) != name.npos; });
}

float DorvoRotationCircle::angleOfFinger() const {
    const Vector3 middle = transform().position();
    const Vector2 finger = Input::touches().empty() ? Input::mousePosition() : Input::touches().front().position;
    // The middle is brought to the screen, where the finger is measured. Without a UI camera its
    // position is used as it is.
    const Vector2 way = finger - Vector2(DorvoCore::uiCamera ? DorvoCore::uiCamera->worldToScreen(middle) : middle);
    // From -180 to 180: 0 to the right, 90 straight up.
    return glm::degrees(std::atan2(way.y, way.x));
}

void DorvoRotationCircle::grab() {
    originalRotation_ = transform().rotation();
    startAngle_ = angleOfFinger();
}

void DorvoRotationCircle::follow() {
    // The jump at 180 does no harm: from 170 to -170 the difference is -340, which is the same
    // turn as 20.
    Quaternion turn = glm::angleAxis(glm::radians(angleOfFinger() - startAngle_), transform().forward());
    turn.y = 0;  // a tilted dial still turns only in its own plane
    // Clearing y changed the quaternion's length, so it is normalised before its angles are read.
    transform().setRotation(originalRotation_ * fromEulerAngles({0, 0, toEulerAngles(glm::normalize(turn)).z}));
}

void DorvoRotationCircle::describe(ClassOf<DorvoRotationCircle>& it) {
    it.extends<Component>();
    it.field("maskNames", &DorvoRotationCircle::maskNames);
    it.field("minAngle", &DorvoRotationCircle::minAngle);
    it.field("maxAngle", &DorvoRotationCircle::maxAngle);
}
DORVO_CLASS(DorvoRotationCircle);

}  // namespace dorvo
