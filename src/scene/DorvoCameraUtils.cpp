/*
 * Turns the mouse position and points of the 3D scenes into points of the UI camera's world. Most
 * ways lead through inUI(), which leaves out the bars, makes the pixels a share of the picture and
 * clamps it; worldToScreen2() and bxWorldToScreen() hand pixels straight to the UI camera,
 * unclamped. The cameras come from DorvoCore and must be set before these conversions are called.
 */
#include "scene/DorvoCameraUtils.h"

#include <glm/common.hpp>

#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/panels/Panels.h"
#include "scene/controls/Pinch.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DorvoUITools.h"
#include "ui/UICamera.h"

namespace dorvo {
namespace {

constexpr float bottomMargin = 20;  // pixels

/// A point of the screen, of which `bars` pixels above and below aren't the UI's.
Vector3 inUI(Vector2 point, float bars) {
    // On 1024x768 with bars of 85.3 pixels, a y of 384 gives (384 - 42.7) / 682.7 = 0.5. A point
    // within a bar falls outside 0 to 1 and is clamped to the picture's edge.
    Vector2 share(point.x / Screen::width(), (point.y - bars / 2) / (Screen::height() - bars));
    return DorvoCore::uiCamera->viewportToWorld({glm::clamp(share, 0.0f, 1.0f), 0});
}

float barsOfPicture() { return DorvoCameraUtils::isLetterboxed() ? DorvoCameraUtils::posY() : 0; }

bool isDragging() {
    if (ToolUtils::isPhone()) return isOneFingerMoving();
    // A release build that is neither on a phone nor the Windows player reports no drag.
    return (!ToolUtils::isRelease() || ToolUtils::isWinPlayer()) && DorvoInputManager::GetLeftMouseDowning();
}

}  // namespace

const Ref<DorvoUIRoot>& DorvoCameraUtils::getRoot() { return DorvoCore::uiRoot; }

// Multiplied out in whole numbers, so no rounding can spoil the comparison: 768 * 4 and 1024 * 3
// are both 3072.
bool DorvoCameraUtils::isLetterboxed() { return Screen::height() * 4 == Screen::width() * 3; }

float DorvoCameraUtils::posY() {
    float aspect = float(Screen::width()) / Screen::height();
    // The smaller of the two ratios is at most 1, so the height isn't negative on wider or
    // narrower screens.
    return (1 - std::min(aspect / pictureAspect, pictureAspect / aspect)) * Screen::height();
}

Vector3 DorvoCameraUtils::getMousePosInUI() { return inUI(Input::mousePosition(), barsOfPicture()); }

Vector3 DorvoCameraUtils::getMousePosInUI2(const Ref<SceneObject>& object) {
    Vector2 size = DorvoUITools::getSpriteSize(object), point = Input::mousePosition();
    // The widget reaches right and down from the point. One 200 wide on a 1024 screen gets an x of
    // at most 824; one 100 high is lifted to 120 when y is below 100.
    point.x = std::min(point.x, Screen::width() - size.x);
    if (point.y < size.y) point.y = size.y + bottomMargin;
    return inUI(point, 0);
}

Vector3 DorvoCameraUtils::worldToScreen(Vector3 point, const Ref<Camera>& camera) {
    return inUI(Vector2((camera ? camera : DorvoCore::battleMiddleCam)->worldToScreen(point)), barsOfPicture());
}

Vector3 DorvoCameraUtils::worldToScreen2(Vector3 point) {
    Vector3 screen = DorvoCore::popSceneCam->worldToScreen(point);
    return DorvoCore::uiCamera->screenToWorld({screen.x, screen.y, 0});
}

Vector3 DorvoCameraUtils::bxWorldToScreen(Vector3 point) {
    return DorvoCore::uiCamera->screenToWorld(DorvoCore::battleMiddleCam->worldToScreen(point));
}

bool DorvoCameraUtils::inCamView(Vector3 point) {
    Vector3 seen = DorvoCore::battleMiddleCam->worldToViewport(point);
    // Points behind the camera can also land between 0 and 1, so the depth is tested as well.
    return seen.z > 0 && Rect{0, 0, 1, 1}.contains(Vector2(seen));
}

bool DorvoCameraUtils::checkActivate() {
    const Ref<SceneObject>& hovered = UICamera::hoveredObject;
    return isDragging() && (!hovered || hovered->get<DorvoUIRoot>()) && !Panels::press();
}

}  // namespace dorvo
