/*
 * Builds a rectangle from a sprite whenever the sprite or colour is set, and hands out that same
 * mesh to every camera.
 */
#include "engine/drawing/renderers/SpriteRenderer.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"

namespace dorvo {

void SpriteRenderer::setSprite(const Ref<Sprite>& sprite) {
    sprite_ = sprite;
    build();
}
void SpriteRenderer::setColor(Color color) {
    // The colour is stored in the vertices, so a new one needs the mesh built again.
    color_ = finite(color, "color");
    build();
}

void SpriteRenderer::build() {
    mesh_.clear();
    if (!sprite_) return;
    Vector2 size = Vector2(sprite_->rect().width, sprite_->rect().height) / sprite_->pixelsPerUnit();
    // Puts the pivot at the object's origin: 200 by 100 pixels at 100 per unit make 2 by 1, and a
    // pivot of (0.5, 0.5) puts the corner at (-1, -0.5).
    Vector2 corner = -sprite_->pivot() * size;
    mesh_.addRect({corner.x, corner.y, size.x, size.y}, color_, sprite_->textureRect());
    mesh_.changed();
}

std::vector<Renderer::Part> SpriteRenderer::parts(const Camera&) {
    if (!sprite_ || !sprite_->texture()) return {};
    return {{&mesh_, sharedMaterial(), sprite_->texture(), sprite_->alphaTexture()}};
}

void SpriteRenderer::describe(ClassOf<SpriteRenderer>& it) {
    it.extends<Renderer>();
    it.field("sprite", &SpriteRenderer::sprite, &SpriteRenderer::setSprite);
    it.field("color", &SpriteRenderer::color, &SpriteRenderer::setColor);
}
DORVO_CLASS(SpriteRenderer);

}  // namespace dorvo
