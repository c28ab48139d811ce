/*
 * Turns the movement of a finger or the mouse into a line before `cam`, and at the lift sends what
 * `camRaw` has filmed as a PNG. The finger is asked first in each frame, then the mouse, except at
 * the end of a tap. Both feed `addPoint` and finish in `buildPng`. The points are kept relative to
 * the camera's position and laid into the world anew with each new one.
 */
#include "media/DrawLine.h"

#include <algorithm>
#include <utility>

#include "engine/assets/Resources.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Texture2D.h"
#include "engine/drawing/renderers/LineRenderer.h"
#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "media/TrailCamera.h"

namespace dorvo {
namespace {

constexpr int rightButton = 1;
// The edges count as inside: x runs from 15 to 625 and y from 180 to 936. A finger isn't held to
// this area.
const Vector2 origin{15, 180}, relative_terminal{610, 756};  // where the mouse draws, in pixels

bool isInMouseArea(Vector2 point) {
    const Vector2 inside = point - origin;
    return inside.x >= 0 && inside.x <= relative_terminal.x && inside.y >= 0 && inside.y <= relative_terminal.y;
}

}  // namespace

// Runs once at creation, so a `shader` that is set later doesn't reach the line's material.
void DrawLine::_Init() {
    Ref<Material> ink = create<Material>(shader ? shader : Material::plain()->shader());
    ink->set("_MainTex", Texture2D::white());
    ink->set("_FunctionVector", Vector4(0));
    ink->set("_MainColor", Color{0, 0, 0, 1});
    line = sceneObject().add<LineRenderer>();
    line->setSharedMaterial(ink);
    line->startWidth = line->endWidth = 0.02f;
    line->setSortingLayer("Ignore Raycast");
    line->setSortingOrder(999);
}

void DrawLine::onEnabled() {
    // `release` takes the texture away, so it is loaded again here, but only if the camera has
    // none.
    if (camRaw && !camRaw->target()) camRaw->setTarget(Resources::load<RenderTexture>("TrailTexture"));
}

/// A trail that was cut short isn't the beginning of the next one.
void DrawLine::abandon() {
    isTouchPressed = isMousePressed = false;
    erase();
}

void DrawLine::release() {
    if (!camRaw || !camRaw->target()) return;
    camRaw->target()->releasePixels();
    camRaw->setTarget(nullptr);
}

void DrawLine::onUpdate() {
    if (followFinger()) followMouse();
}

bool DrawLine::followFinger() {
    if (Input::touches().empty()) return true;
    const Touch touch = Input::touches().front();
    if (touch.phase == Touch::Phase::moved) isTouchPressed = true;
    // This also clears `isTouchPressed`, so the cancelled touch adds no point below.
    if (touch.phase == Touch::Phase::canceled) abandon();
    if (touch.phase == Touch::Phase::ended) {
        // A finger that never moved has drawn nothing, so no picture is sent. After a real trail
        // the flag is now false, which keeps the lifted finger from adding a point to the erased
        // line.
        if (!std::exchange(isTouchPressed, false)) return false;
        buildPng();
    }
    if (isTouchPressed) addPoint(touch.position);
    return true;
}

void DrawLine::followMouse() {
    if (Input::isPressed(rightButton)) {
        isMousePressed = true;
        erase();
        line->startColor = line->endColor = Color{0, 1, 0, 1};
    } else if (Input::isReleased(rightButton) && std::exchange(isMousePressed, false)) {
        buildPng();
    }
    if (isMousePressed && isInMouseArea(Input::mousePosition())) addPoint(Input::mousePosition());
}

void DrawLine::addPoint(Vector2 onScreen) {
    const Vector3 eye = cam->transform().position();
    // One unit behind the near plane, so that the line isn't clipped. With the eye at x = 5 and
    // the pointer at 5.2, 0.2 is kept.
    const Vector3 mousePos = cam->screenToWorld({onScreen, cam->nearPlane + 1}), point = mousePos - eye;
    // A pointer that rests would add the same point in each frame. The whole list is searched, so
    // crossing an earlier point exactly adds nothing either.
    if (std::ranges::find(pointsList, point) != pointsList.end()) return;
    pointsList.push_back(point);
    std::vector<Vector3> inWorld = pointsList;
    for (Vector3& one : inWorld) one += eye;
    line->setPoints(inWorld);
}

void DrawLine::buildPng() {
    erase();  // the texture keeps what was filmed
    Ref<RenderTexture> film = camRaw ? camRaw->target() : nullptr;
    // Without a texture nothing is sent, and so the trail camera isn't switched off from here.
    if (!film) return;
    const Rect all{0, 0, float(film->width()), float(film->height())};
    TrailCamera::sendPicture(create<Texture2D>(Drawing::read(film, all))->toPng());
}

void DrawLine::erase() {
    pointsList.clear();
    if (line) line->setPointCount(0);
}

void DrawLine::describe(ClassOf<DrawLine>& it) {
    it.extends<Component>();
    it.field("cam", &DrawLine::cam);
    it.field("camRaw", &DrawLine::camRaw);
    it.field(
        "shader", +[](DrawLine& self) { return self.shader ? self.shader->name() : std::string(); },
        +[](DrawLine& self, const std::string& name) { self.shader = Shader::find(name); });
    it.operation("release", &DrawLine::release);
    it.holds(&DrawLine::line, &DrawLine::shader);
}
DORVO_CLASS(DrawLine);

}  // namespace dorvo
