/*
 * Moves a camera towards a point set by its target and turns it to face the target, damped in
 * onUpdate or at once in immUpdate. Without a target both leave the camera where it is. In both,
 * position comes before rotation, because the look direction is measured from where the camera
 * stands after the move.
 */
#include "scene/controls/SmoothCamera.h"

#include "scene/controls/Damping.h"

namespace dorvo {

void SmoothCamera::clearTarget() {
    target = nullptr;
    modeType = 0;
}

Quaternion SmoothCamera::wantedRotation() const {
    return lookRotation(target->toWorld(targetLookAtOffset) - transform().position(), target->up());
}

void SmoothCamera::onUpdate() {
    if (!target) return;
    Vector3 wanted = wantedPosition();
    // The world's z replaces the one from the target's frame: with the target at z 10 and a
    // distance of 3, the camera heads for 7 whichever way the target faces.
    wanted.z = target->position().z - distance;
    transform().setPosition(damping::towards(transform().position(), wanted, damping));
    Quaternion look = wantedRotation();
    // Without smoothing the camera faces the point in the same frame, though its position still
    // lags.
    if (smoothRotation) look = damping::towardsRotation(transform().rotation(), look, rotationDamping);
    transform().setRotation(look);
}

void SmoothCamera::immUpdate() {
    if (!target) return;
    transform().setPosition(wantedPosition());
    transform().setRotation(wantedRotation());
}

void SmoothCamera::describe(ClassOf<SmoothCamera>& it) {
    it.extends<Component>();
    it.field("target", &SmoothCamera::target);
    it.field("distance", &SmoothCamera::distance);
    it.field("height", &SmoothCamera::height);
    it.field("damping", &SmoothCamera::damping);
    it.field("rotationDamping", &SmoothCamera::rotationDamping);
    it.field("smoothRotation", &SmoothCamera::smoothRotation);
    it.field("targetLookAtOffset", &SmoothCamera::targetLookAtOffset);
    it.field("modeType", &SmoothCamera::modeType);
    it.field("bumperDistanceCheck", &SmoothCamera::bumperDistanceCheck);
    it.field("bumperCameraHeight", &SmoothCamera::bumperCameraHeight);
    it.field("bumperRayOffset", &SmoothCamera::bumperRayOffset);
    it.operation("setTarget", &SmoothCamera::setTarget);
    it.operation("clearTarget", &SmoothCamera::clearTarget);
    it.operation("getTarget", &SmoothCamera::getTarget);
    it.operation("immUpdate", &SmoothCamera::immUpdate);
}
DORVO_CLASS(SmoothCamera);

}  // namespace dorvo
