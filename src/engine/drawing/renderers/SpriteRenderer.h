/*
 * Declares a renderer that keeps its sprite, its colour and the mesh made from both.
 */
#pragma once
#include "engine/drawing/Sprite.h"
#include "engine/drawing/renderers/Renderer.h"

namespace dorvo {

/// Shows a sprite in the world, around its pivot.
class SpriteRenderer : public Renderer {
public:
    // Fills the first slot from the start, because parts passes sharedMaterial() on without a
    // substitute.
    SpriteRenderer() { setSharedMaterial(Material::sprites()); }
    static void describe(ClassOf<SpriteRenderer>& it);

    const Ref<Sprite>& sprite() const { return sprite_; }
    void setSprite(const Ref<Sprite>& sprite);
    const Color& color() const { return color_; }
    void setColor(Color color);

    std::vector<Part> parts(const Camera& camera) override;

private:
    // Must run after each change to sprite_ or color_.
    void build();

    Ref<Sprite> sprite_;
    Color color_;
    VertexList mesh_;
};

}  // namespace dorvo
