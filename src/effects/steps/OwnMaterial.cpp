/*
 * Gives a component a material that it may change and must destroy. Slot 0 asks the renderer for
 * its own material, while other slots get a copy that is put in place of the shared one. Test for
 * a material before using the arrow or the offsets, which do not check.
 */
#include "effects/steps/OwnMaterial.h"

#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

OwnMaterial::OwnMaterial(const SceneObject& object, std::int32_t slot) {
    Renderer* renderer = object.get<Renderer>();
    if (!renderer || slot < 0 || slot >= std::ssize(renderer->sharedMaterials())) return;
    if (slot == 0) {
        material_ = renderer->material();
    } else if (std::vector<Ref<Material>> materials = renderer->sharedMaterials(); materials[slot]) {
        material_ = materials[slot] = create<Material>(*materials[slot]);
        // The list is a local copy, so the renderer sees the new material only once it is set.
        renderer->setSharedMaterials(materials);
    }
}

OwnMaterial& OwnMaterial::operator=(OwnMaterial&& other) noexcept {
    // If both hold the same material, destroying the old one would destroy the one being taken
    // over.
    if (material_ != other.material_) destroy();
    material_ = std::move(other.material_);
    return *this;
}

Material* OwnMaterial::operator->() const { return material_.operator->(); }

void OwnMaterial::destroy() {
    if (material_) material_->destroy();
}

void OwnMaterial::followCopy(const OwnMaterial& original, const SceneObject& object, std::int32_t slot) {
    if (original.material_) *this = OwnMaterial(object, slot);
}

Vector2 OwnMaterial::offset() const {
    Vector4 both = material_->textureScaleOffset("_MainTex");
    return {both.z, both.w};
}

void OwnMaterial::setOffset(Vector2 offset) const { material_->setTextureOffset("_MainTex", offset); }

}  // namespace dorvo
