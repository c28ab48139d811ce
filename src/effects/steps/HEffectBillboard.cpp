/*
 * Builds a world rotation from three parts: where the object faces, which of its axes counts as
 * the front, and a spin about one axis. `_Run` does this each frame, and `onEnabled` does it once
 * right away. Without a camera nothing is turned, even if `uesLookAtCamera` is off.
 */
#include "effects/steps/HEffectBillboard.h"

#include "engine/drawing/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/time/Clock.h"

namespace dorvo {

void HEffectBillboard::prepare() {
    // Drawn once here, so that with `ROTATION::RND` the object keeps one angle instead of
    // jittering each frame.
    _randValue = Random::between(0, 360);
    if (!lookedCamera) lookedCamera = Camera::main();
    _originValue = transform().localRotation();
    startEulerAngles = transform().eulerAngles();
}

void HEffectBillboard::onEnabled() {
    // All zeros count as not set.
    if (startEulerAngles == Vector3(0)) startEulerAngles = transform().eulerAngles();
    _Run(RunTime(), FrameTime());
}

Quaternion HEffectBillboard::facing() const {
    if (!uesLookAtCamera) return fromEulerAngles(startEulerAngles);
    const Transform &own = transform(), &camera = lookedCamera->transform();
    // The first choice depends on where the object stands, the second is the same for all objects
    // seen by one camera. If the object is exactly at the camera there is no direction to look in,
    // and it keeps its rotation.
    Vector3 ahead = lookAtCamera ? camera.position() - own.position() : -camera.forward();
    return ahead == Vector3(0) ? own.rotation() : lookRotation(ahead, fixedObjectUp ? own.up() : camera.up());
}

void HEffectBillboard::_Run(float runTime, float) {
    if (!lookedCamera) return;
    // Indexed by `AXIS_TYPE`, so the order must match that enum.
    static constexpr Vector3 toFront[] = {{0, 0, 0}, {0, 180, 0}, {0, 270, 0}, {0, 90, 0}, {90, 0, 0}, {270, 0, 0}};
    Quaternion rotation = facing() * fromEulerAngles(toFront[static_cast<int>(frontAxis)]);
    // Drops the angle about X and keeps the others: (20, 30, 5) becomes (0, 30, 5).
    if (fixedStand) rotation = fromEulerAngles(toEulerAngles(rotation) * Vector3(0, 1, 1));
    Vector3 spin(0);
    if (rotationMode != ROTATION::NONE)
        spin[static_cast<int>(rotationAxis)] = rotationMode == ROTATION::RND ? _randValue : rotationValue * runTime;
    // Multiplied from the right, the spin is about the object's own axis. With `ROTATE` and 180
    // degrees a second it is 90 after half a second.
    transform().setRotation(rotation * fromEulerAngles(spin));
}

void HEffectBillboard::describe(ClassOf<HEffectBillboard>& it) {
    it.extends<HEffectBase>();
    it.field("lookedCamera", &HEffectBillboard::lookedCamera);
    it.field("startEulerAngles", &HEffectBillboard::startEulerAngles);
    it.field("uesLookAtCamera", &HEffectBillboard::uesLookAtCamera);
    it.field("lookAtCamera", &HEffectBillboard::lookAtCamera);
    it.field("fixedObjectUp", &HEffectBillboard::fixedObjectUp);
    it.field("fixedStand", &HEffectBillboard::fixedStand);
    it.field("frontAxis", &HEffectBillboard::frontAxis);
    it.field("rotationMode", &HEffectBillboard::rotationMode);
    it.field("rotationAxis", &HEffectBillboard::rotationAxis);
    it.field("rotationValue", &HEffectBillboard::rotationValue);
}
DORVO_CLASS(HEffectBillboard);

}  // namespace dorvo
