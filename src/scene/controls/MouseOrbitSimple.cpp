/*
 * Turns an object by the pointer's sideways movement during a drag, through a yaw that it keeps
 * itself.
 */
#include "scene/controls/MouseOrbitSimple.h"

#include "base/ToolUtils.h"
#include "engine/input/Input.h"
#include "engine/time/Clock.h"
#include "scene/controls/Pinch.h"
#include "ui/DorvoInputManager.h"
#include "ui/UICamera.h"

namespace dorvo {

void MouseOrbitSimple::onStart() {
    DorvoBehaviour::onStart();
    // Starting from the yaw that the object already has keeps the first drag from making it jump.
    x = transform().eulerAngles().y;
    setEnabled(false);
}

void MouseOrbitSimple::onUpdate() {
    if (DorvoInputManager::GetLeftMouseDown() && !UICamera::hoveredObject) isActivated = true;
    if (DorvoInputManager::GetLeftMouseUp()) isActivated = false;
    if (!isActivated) return;
    if (!ToolUtils::isRelease()) turn();
    if (ToolUtils::isAndroid() && isOneFingerMoving()) turn();
}

void MouseOrbitSimple::turn() {
    testMouseX = Input::axis("Mouse X");
    // An axis value of 0.5 in a frame of 0.02 seconds adds 1 degree.
    x += testMouseX * static_cast<float>(Clock::delta()) * 100;
    // Pitch and roll are set to zero here.
    transform().setEulerAngles({0, x, 0});
}

void MouseOrbitSimple::describe(ClassOf<MouseOrbitSimple>& it) { it.extends<DorvoBehaviour>(); }
DORVO_CLASS(MouseOrbitSimple);

}  // namespace dorvo
