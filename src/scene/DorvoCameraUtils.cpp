#include "scene/DorvoCameraUtils.h"

#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"

namespace dorvo {

Vector3 DorvoCameraUtils::worldToScreen2(Vector3 point) {
    Vector3 screen = DorvoCore::popSceneCam->worldToScreen(point);
    return DorvoCore::uiCamera->screenToWorld({screen.x, screen.y, 0});
}

}  // namespace dorvo
