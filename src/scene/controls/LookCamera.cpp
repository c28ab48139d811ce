/*
 * Each update turns the object along the battle camera's forward direction with its height set to
 * zero; without that camera the rotation stays.
 */
#include "scene/controls/LookCamera.h"

#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"

namespace dorvo {

void LookCamera::onUpdate() {
    if (!DorvoCore::battleMiddleCam) return;
    Vector3 forward = DorvoCore::battleMiddleCam->transform().forward();
    transform().setRotation(lookRotation({forward.x, 0, forward.z}));
}

void LookCamera::describe(ClassOf<LookCamera>& it) { it.extends<DorvoBehaviour>(); }
DORVO_CLASS(LookCamera);

}  // namespace dorvo
