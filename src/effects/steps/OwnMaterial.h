#pragma once
#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

class Material;
class SceneObject;

/// The renderer's own material, for a component that changes it. It is destroyed when the component lets go.
class OwnMaterial {
public:
    OwnMaterial() = default;
    /// Of the renderer on an object; none without a renderer, or without a material in that slot.
    explicit OwnMaterial(const SceneObject& object, std::int32_t slot = 0);
    OwnMaterial(OwnMaterial&&) = default;
    OwnMaterial& operator=(OwnMaterial&& other) noexcept;

    explicit operator bool() const { return static_cast<bool>(material_); }
    Material* operator->() const;
    void destroy();
    /// For a copied component, when the original has one: the copy's renderer would lose its material with that.
    void followCopy(const OwnMaterial& original, const SceneObject& object, std::int32_t slot = 0);

    // Of its main texture.
    Vector2 offset() const;
    void setOffset(Vector2 offset) const;

private:
    Ref<Material> material_;
};

}  // namespace dorvo
