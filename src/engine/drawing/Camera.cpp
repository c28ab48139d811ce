/*
 * Converts points between the world, the viewport and the screen, and keeps the sorted list of
 * running cameras. On the way to the screen a point passes through `worldToCamera` and
 * `projection`, then through the viewport to pixels. The way back inverts no matrix: it works from
 * the lens and the object's position and rotation. Both ways depend on the target's size through
 * `aspect`, so a change to one of them must be matched in the other.
 */
#include "engine/drawing/Camera.h"

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

#include "engine/drawing/CommandList.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/World.h"

namespace dorvo {

std::vector<Ref<Camera>> Camera::all() {
    static std::vector<Camera*> cameras;
    // One off the current count, so that the first call builds the list.
    static std::uint32_t asOf = World::changes() - 1;
    // The list is built anew only after the world has noted a change. Whatever decides who is in
    // it, or in what order, has to note one.
    if (asOf != World::changes()) {
        asOf = World::changes();
        cameras.clear();
        for (const Ref<SceneObject>& root : World::roots())
            for (const Ref<Camera>& camera : root->getBelow<Camera>())
                if (camera->isRunning()) cameras.push_back(camera.get());
        // Stable, so cameras of equal depth keep their order in the scene.
        std::stable_sort(cameras.begin(), cameras.end(), [](Camera* a, Camera* b) { return a->depth_ < b->depth_; });
    }
    return {cameras.begin(), cameras.end()};
}

Ref<Camera> Camera::main() {
    for (const Ref<Camera>& camera : all())
        if (camera->sceneObject().tag() == "MainCamera") return camera;
    return nullptr;
}

void Camera::setDepth(float depth) {
    depth_ = finite(depth, "a depth");
    // The cached list is sorted by depth and would otherwise keep the old order.
    World::noteChange();
}

void Camera::setViewport(Rect viewport) { viewport_ = finite(viewport, "a viewport"); }

Rect Camera::pixelRect() const {
    float width = float(target_ ? target_->width() : Screen::width());
    float height = float(target_ ? target_->height() : Screen::height());
    return {viewport_.x * width, viewport_.y * height, viewport_.width * width, viewport_.height * height};
}
float Camera::aspect() const {
    Rect pixels = pixelRect();
    // An empty viewport counts as square, which avoids a division by zero.
    return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix Camera::worldToCamera() const {
    // Without the scale of its object, and turned round: the camera's own z-axis points backwards.
    Matrix turned = glm::mat4_cast(glm::conjugate(transform().rotation()));
    Matrix moved(1);
    moved[3] = Vector4(-transform().position(), 1);
    Matrix mirrored(1);
    mirrored[2][2] = -1;
    // Works from right to left: move, turn, mirror. For a camera at z = 2 without rotation, a
    // point at z = 5 comes to 3 and then to -3, which is in front of it.
    return mirrored * turned * moved;
}

Matrix Camera::projection() const {
    // With a near plane of 0 all points would get the same depth, so it is raised a little.
    if (!orthographic)
        return glm::perspective(glm::radians(fieldOfView), aspect(), std::max(nearPlane, 1e-4f), farPlane);
    // Half the height and half the width: a size of 5 with an aspect of 2 shows 20 by 10 units.
    float height = orthographicSize, width = height * aspect();
    return glm::ortho(-width, width, -height, height, nearPlane, farPlane);
}

Matrix Camera::worldToClip() const { return projection() * worldToCamera(); }

Vector3 Camera::worldToViewport(Vector3 point) const {
    Vector4 seen = worldToCamera() * Vector4(point, 1);
    Vector4 clip = projection() * seen;
    // In perspective this is a point level with the camera itself, which has no place in the view.
    // It is put in the middle.
    if (clip.w == 0) return {0.5f, 0.5f, -seen.z};
    return {(clip.x / clip.w + 1) / 2, (clip.y / clip.w + 1) / 2, -seen.z};
}

Vector3 Camera::viewportToWorld(Vector3 point) const {
    // Half the height seen at that distance. In perspective it grows with it: 60 degrees and a
    // distance of 10 give about 5.77.
    float height = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2) * point.z;
    Vector3 seen((point.x * 2 - 1) * height * aspect(), (point.y * 2 - 1) * height, point.z);
    // The z isn't mirrored here, because the object's own forward axis is its positive z.
    return transform().position() + transform().rotation() * seen;
}

Vector3 Camera::worldToScreen(Vector3 point) const {
    Vector3 part = worldToViewport(point);
    Rect pixels = pixelRect();
    return {pixels.x + part.x * pixels.width, pixels.y + part.y * pixels.height, part.z};
}

Vector3 Camera::screenToWorld(Vector3 point) const {
    Rect pixels = pixelRect();
    if (pixels.width == 0 || pixels.height == 0) return transform().position();
    return viewportToWorld({(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z});
}

Ray Camera::screenToRay(Vector2 point) const {
    Vector3 origin = screenToWorld({point, nearPlane});
    if (orthographic) return {origin, transform().forward()};
    // Aims at a point one unit beyond the near plane. The origin itself wouldn't do: with a near
    // plane of 0 it is the camera's position and gives no direction.
    return {origin, glm::normalize(screenToWorld({point, nearPlane + 1}) - transform().position())};
}

void Camera::addCommands(const Ref<CommandList>& list) { commandLists_.push_back(list); }
// A list that was added twice goes entirely.
void Camera::removeCommands(const Ref<CommandList>& list) { std::erase(commandLists_, list); }

void Camera::describe(ClassOf<Camera>& it) {
    it.extends<Component>();
    it.staticProperty("main", &Camera::main);
    it.field("clearFlags", &Camera::clear);
    it.field("backgroundColor", &Camera::background);
    it.field("orthographic", &Camera::orthographic);
    it.field("orthographicSize", &Camera::orthographicSize);
    it.field("fieldOfView", &Camera::fieldOfView);
    it.field("nearClipPlane", &Camera::nearPlane);
    it.field("farClipPlane", &Camera::farPlane);
    // Goes through the setter, as "rect" does, so that a value set by name is checked too.
    it.field("depth", &Camera::depth, &Camera::setDepth);
    it.field("cullingMask", &Camera::cullingMask);
    it.field("useOcclusionCulling", &Camera::occlusionCulling);
    it.field("rect", &Camera::viewport, &Camera::setViewport);
    it.field("targetTexture", &Camera::target, &Camera::setTarget);
    it.property("pixelRect", &Camera::pixelRect);
    it.property("pixelWidth", +[](Camera& self) { return int(self.pixelRect().width); });
    it.property("pixelHeight", +[](Camera& self) { return int(self.pixelRect().height); });
    it.property("aspect", &Camera::aspect);
    it.operation("WorldToScreenPoint", &Camera::worldToScreen);
    it.operation("ScreenToWorldPoint", &Camera::screenToWorld);
    it.operation("WorldToViewportPoint", &Camera::worldToViewport);
    it.operation("ViewportToWorldPoint", &Camera::viewportToWorld);
}
DORVO_CLASS(Camera);

}  // namespace dorvo
