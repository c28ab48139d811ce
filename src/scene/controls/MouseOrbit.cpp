/*
 * Keeps a camera at a distance from a target, in one of two modes chosen by `rotateCameraBool`.
 * Each update reads the target's position, lets `ScrollMouse` adjust the zoom, and then either
 * orbits by the pointer's movement or takes a fixed view from `zoomMax` that stops at buildings.
 * `distanceLerp` is the distance really used; it glides towards `scrollDist` when pinching and
 * towards `distance` with the wheel.
 */
#include "scene/controls/MouseOrbit.h"

#include "base/ToolUtils.h"
#include "engine/input/Input.h"
#include "engine/object/Finite.h"
#include "engine/physics/Physics.h"
#include "scene/DorvoCameraUtils.h"
#include "scene/controls/Damping.h"
#include "ui/DorvoInputManager.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

constexpr float phoneSpeed = 0.25f, pinchStep = 0.5f, zoomDamping = 5;

/// Scripts set the bounds one after the other, so they may cross.
float within(float value, float lowest, float highest) { return value < lowest ? lowest : std::min(value, highest); }

Vector2 pointerWay() {
    Vector2 way(Input::axis("Mouse X"), Input::axis("Mouse Y"));
    // Phones count a single moving finger at half its way, so a pinch with two doesn't turn the
    // camera as well.
    if (ToolUtils::isPhone()) return isOneFingerMoving() ? way / 2.0f : Vector2(0);
    return DorvoInputManager::GetLeftMouseDowning() ? way : Vector2(0);
}

}  // namespace

void MouseOrbit::onStart() {
    DorvoBehaviour::onStart();
    angle = transform().eulerAngles();
    // The pose at the start is what `resumeCam` goes back to.
    cacheCamPos_ = transform().position();
    cacheCamRot_ = transform().rotation();
    if (!ToolUtils::isPhone()) return;
    xSpeed *= phoneSpeed;
    ySpeed *= phoneSpeed;
}

void MouseOrbit::resumeCam() {
    // A saved position exactly at the origin counts as none, and the camera stays where it is.
    if (cacheCamPos_ == Vector3(0)) return;
    transform().setPosition(cacheCamPos_);
    transform().setRotation(cacheCamRot_);
}

void MouseOrbit::onUpdate() {
    // `onUpdate` is also offered to scripts as an operation, so it checks for itself that the
    // component is enabled.
    if (!isEnabled() || !target || DorvoPopupwinManager::Instance()->getTextureVisbile()) return;
    // Must be fresh before `ScrollMouse`, because the wheel measures the camera's distance from
    // it.
    targetPos = target->position();
    ScrollMouse();
    if (rotateCameraBool)
        RotateCamera();
    else
        CalDistance();
}

void MouseOrbit::ScrollMouse() {
    if (!scrollMouseBool) return;
    // The wheel counts only where `isRelease` is false, and there also on a phone with fewer than
    // two touches.
    if (ToolUtils::isPhone() && Input::touches().size() >= 2)
        zoomByPinch();
    else if (!ToolUtils::isRelease())
        zoomByWheel();
}

void MouseOrbit::zoomByPinch() {
    if (Pinch::Step step = pinch_.step(); step != Pinch::Step::none) {
        // Spreading the fingers brings the camera nearer. From 3.3 with a `zoomMin` of 3, the step
        // gives 2.8, which `within` lifts back to 3.
        if (step == Pinch::Step::spread && scrollDist > zoomMin) scrollDist -= pinchStep;
        if (step == Pinch::Step::closed && scrollDist < zoomMax) scrollDist += pinchStep;
        scrollDist = within(scrollDist, zoomMin, zoomMax);
    }
    // Stands outside the `if`, so the glide goes on while the fingers rest on the screen. It
    // covers a tenth of what remains in a frame of 0.02 seconds.
    distanceLerp = damping::towards(distanceLerp, scrollDist, zoomDamping);
}

void MouseOrbit::zoomByWheel() {
    // Glides before reading the wheel, so a turn of it shows from the next frame on.
    distanceLerp = damping::towards(distanceLerp, distance, zoomDamping);
    // Starts from where the camera really is, not from the last goal: 10 away, a wheel of 0.1 and
    // a `scrollSpeed` of 20 give a goal of 8.
    if (float wheel = DorvoInputManager::getScrollWheel(); wheel != 0)
        distance = within(glm::distance(transform().position(), targetPos) - wheel * scrollSpeed, zoomMin, zoomMax);
}

void MouseOrbit::RotateCamera() {
    if (!isActivated) return;
    Vector2 way = pointerWay();
    // While `firstClickBool_` is still false, the movement goes in without the two speeds; this
    // sets it for good.
    if (std::exchange(firstClickBool_, true)) way *= Vector2(xSpeed, ySpeed);
    // The angle goes through `ClampAngle` first and is then held between the limits.
    x = within(DorvoCameraUtils::ClampAngle(x + way.x), xMinLimit, xMaxLimit);
    y = within(DorvoCameraUtils::ClampAngle(y - way.y), yMinLimit, yMaxLimit);
    position = orbitPosition();
    transform().setRotation(orbitRotation());
    transform().setPosition(position);
}

// Steps back from the target along the view's own z axis: unturned and at distance 10, the camera
// is at the target's z minus 10.
Vector3 MouseOrbit::orbitPosition() const { return targetPos + orbitRotation() * Vector3(0, 0, -distanceLerp); }

void MouseOrbit::CalDistance() {
    // Overwrites whatever `ScrollMouse` did in this frame, so zooming has no effect in the fixed
    // view.
    scrollDist = distance = distanceLerp = zoomMax;
    // A `camAngle` of zero means that the camera keeps its present rotation.
    if (camAngle != Vector3(0)) transform().setEulerAngles(camAngle);
    adjustPos(orbitPosition());
}

void MouseOrbit::adjustPos(Vector3 wanted) {
    // Looks from the target towards the wanted place and stops at the first "build" object in the
    // order of the list, so that it doesn't stand between camera and target. `RotateCamera` sets
    // its position without this check.
    for (const RaycastHit& hit : Physics::raycastAll({targetPos, wanted - targetPos}, glm::distance(targetPos, wanted)))
        if (hit.transform->sceneObject().tag() == "build") return transform().setPosition(hit.point);
    transform().setPosition(wanted);
}

void MouseOrbit::describe(ClassOf<MouseOrbit>& it) {
    it.extends<DorvoBehaviour>();
    it.field("target", &MouseOrbit::target);
    it.field("x", &MouseOrbit::x);
    it.field("y", &MouseOrbit::y);
    it.field("xSpeed", &MouseOrbit::xSpeed);
    it.field("ySpeed", &MouseOrbit::ySpeed);
    it.field("xMinLimit", &MouseOrbit::xMinLimit);
    it.field("xMaxLimit", &MouseOrbit::xMaxLimit);
    it.field("yMinLimit", &MouseOrbit::yMinLimit);
    it.field("yMaxLimit", &MouseOrbit::yMaxLimit);
    it.field("scrollMouseBool", &MouseOrbit::scrollMouseBool);
    it.field("distanceLerp", &MouseOrbit::distanceLerp);
    it.field("scrollDist", &MouseOrbit::scrollDist);
    it.field("distance", &MouseOrbit::distance);
    it.field("zoomMin", &MouseOrbit::zoomMin);
    it.field("zoomMax", &MouseOrbit::zoomMax);
    it.field("scrollSpeed", &MouseOrbit::scrollSpeed);
    it.field("rotateCameraBool", &MouseOrbit::rotateCameraBool);
    it.field("camAngle", &MouseOrbit::camAngle);
    it.property("targetPos", &MouseOrbit::targetPos);
    it.property("position", &MouseOrbit::position);
    // The pinch holds its two points itself, so these two properties reach into it; a value that
    // is set goes through `finite` first.
    it.property(
        "oldPosition1", +[](MouseOrbit& self) { return self.pinch_.first; },
        +[](MouseOrbit& self, Vector2 point) { self.pinch_.first = finite(point, "a position"); });
    it.property(
        "oldPosition2", +[](MouseOrbit& self) { return self.pinch_.second; },
        +[](MouseOrbit& self, Vector2 point) { self.pinch_.second = finite(point, "a position"); });
    // One static value for all instances, holding the starting angles of whichever ran `onStart`
    // last.
    it.variable("angle", &angle);
    it.operation("onStart", &MouseOrbit::onStart);
    it.operation("onUpdate", &MouseOrbit::onUpdate);
    it.operation("setTarget", &MouseOrbit::setTarget);
    it.operation("resumeCam", &MouseOrbit::resumeCam);
}
DORVO_CLASS(MouseOrbit);

}  // namespace dorvo
