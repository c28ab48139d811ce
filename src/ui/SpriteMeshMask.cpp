/*
 * Projects the rectangle of a UI transform into clip space and writes it to the material of
 * whatever its object draws. This happens at the start, on each update and when the mask is set,
 * so a rectangle that moves is followed without further calls.
 */
#include "ui/SpriteMeshMask.h"

#include "engine/drawing/renderers/SpriteMeshInstance.h"
#include "engine/drawing/renderers/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace {

// The first kind of drawing component found decides, in this order; the others on the same object
// are not looked at.
Ref<Material> materialOn(const SceneObject& object) {
    if (auto* mesh = object.get<SpriteMeshInstance>()) return mesh->sharedMaterial();
    if (auto* sprite = object.get<SpriteRenderer>()) return sprite->sharedMaterial();
    if (auto* image = object.get<Image>()) return image->material();
    if (auto* text = object.get<Text>()) return text->material();
    return nullptr;
}

Ref<Camera> cameraOfRoot() {
    Ref<SceneObject> root = SceneObject::find("UI Root");
    Canvas* canvas = root ? root->get<Canvas>() : nullptr;
    return canvas ? canvas->camera() : nullptr;
}

}  // namespace

void SpriteMeshMask::setMaskTransform(const Ref<RectTransform>& mask) {
    _maskTransform = mask;
    commitData();
}

const Ref<Material>& SpriteMeshMask::cacheMaterial() {
    // A material is looked up until one is found and then kept, so one that the object is given
    // later isn't noticed.
    if (!material_) material_ = materialOn(sceneObject());
    return material_;
}

void SpriteMeshMask::commitData() {
    if (!_maskTransform || !cacheMaterial()) return;
    // While no camera is found, the search runs again at each call and the screen projection
    // stands in.
    if (!uiCamera_) uiCamera_ = cameraOfRoot();
    Matrix toClip = uiCamera_ ? uiCamera_->worldToClip() : Canvas::screenProjection();
    std::array<Vector3, 4> corners = _maskTransform->worldCorners();
    // Two opposite corners are enough to describe the rectangle.
    Vector4 low = toClip * Vector4(corners[0], 1), high = toClip * Vector4(corners[2], 1);
    Value rect = Vector4(low.x, low.y, high.x, high.y);
    if (material_->get("_ClipRectMask") != rect) material_->set("_ClipRectMask", rect);  // each write draws it again
}

void SpriteMeshMask::describe(ClassOf<SpriteMeshMask>& it) {
    it.extends<Component>();
    it.operation("commitData", &SpriteMeshMask::commitData);
    it.property("maskTransform", &SpriteMeshMask::maskTransform, &SpriteMeshMask::setMaskTransform);
    it.field("_maskTransform", &SpriteMeshMask::_maskTransform);
    it.holds(&SpriteMeshMask::material_, &SpriteMeshMask::uiCamera_);
}
DORVO_CLASS(SpriteMeshMask);

}  // namespace dorvo
