/*
 * Describes a piece of a texture by a rectangle in pixels, and converts it and the pivot between
 * pixels and fractions.
 */
#include "engine/drawing/Sprite.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"

namespace dorvo {

// Needs a texture, as its size and name are read at once.
Sprite::Sprite(const Ref<Texture2D>& texture)
    : Sprite(texture, Rect{0, 0, float(texture->width()), float(texture->height())}) {
    setName(texture->name());
}

Sprite::Sprite(const Ref<Texture2D>& texture, Rect rect, Vector2 pivot, Vector4 border)
    : texture_(texture), rect_(rect), pivot_(pivot), border_(border) {}

Rect Sprite::textureRect() const {
    if (!texture_ || texture_->width() == 0 || texture_->height() == 0) return {0, 0, 1, 1};
    // On a texture 256 wide, a piece at x 64 with width 32 gives 0.25 and 0.125.
    float x = 1.0f / texture_->width(), y = 1.0f / texture_->height();
    return {rect_.x * x, rect_.y * y, rect_.width * x, rect_.height * y};
}

void Sprite::describe(ClassOf<Sprite>& it) {
    it.extends<Asset>();
    it.field(
        "texture", &Sprite::texture, +[](Sprite& self, Ref<Texture2D> texture) {
            // A new texture resets the piece to the whole of it, so a `rect` must be set
            // afterwards. None leaves it as it was.
            if (texture) self.rect_ = {0, 0, float(texture->width()), float(texture->height())};
            self.texture_ = texture;
        });
    it.field("associatedAlphaSplitTexture", &Sprite::alphaTexture, &Sprite::setAlphaTexture);
    it.field("rect", &Sprite::rect_);
    it.field(
        "pivot", +[](Sprite& self) { return self.pivot_ * Vector2(self.rect_.width, self.rect_.height); },
        +[](Sprite& self, Vector2 pixels) {
            // For a piece of 100 by 50, pixels (50, 50) become (0.5, 1).
            Vector2 pivot = finite(pixels, "a pivot") / Vector2(self.rect_.width, self.rect_.height);
            if (isFinite(pivot)) self.pivot_ = pivot;  // not without a size
        });
    it.field("border", &Sprite::border_);
}
DORVO_CLASS(Sprite);

}  // namespace dorvo
