#include "scene/DorvoCameraUtils.h"

#include <algorithm>

#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"

namespace dorvo {

Vector3 DorvoCameraUtils::worldToScreen2(Vector3 point) {
    Vector3 screen = DorvoCore::popSceneCam->worldToScreen(point);
    return DorvoCore::uiCamera->screenToWorld({screen.x, screen.y, 0});
}

Vector3 DorvoCameraUtils::getMousePosInUI() {
    float width = Screen::width(), height = Screen::height();
    float bars = height / width == 0.75f ? height - width / 1.5f : 0;  // a screen of 4:3 shows a picture of 3:2
    Vector2 mouse = Input::mousePosition();
    float u = mouse.x / width, v = (mouse.y - bars / 2) / (height - bars);
    return DorvoCore::uiCamera->viewportToWorld({std::clamp(u, 0.0f, 1.0f), std::clamp(v, 0.0f, 1.0f), 0});
}

}  // namespace dorvo
