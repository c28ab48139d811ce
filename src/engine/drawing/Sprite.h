#pragma once
#include "engine/drawing/Texture2D.h"

namespace dorvo {

/// A named piece of a texture.
class Sprite : public Asset {
public:
    static void describe(ClassOf<Sprite>& it);

    Sprite() = default;
    /// The whole texture.
    explicit Sprite(const Ref<Texture2D>& texture);
    Sprite(const Ref<Texture2D>& texture, Rect rect, Vector2 pivot = {0.5f, 0.5f}, Vector4 border = Vector4(0));

    const Ref<Texture2D>& texture() const { return texture_; }
    /// In pixels of the texture.
    const Rect& rect() const { return rect_; }
    /// The point that lies where the object is: in pixels for scripts, for the engine as a fraction of `rect`.
    Vector2 pivot() const { return pivot_; }
    /// The edges that keep their width when an image stretches it: left, bottom, right, top.
    const Vector4& border() const { return border_; }
    /// How many pixels make a unit in the world.
    float pixelsPerUnit() const { return pixelsPerUnit_; }
    void setPixelsPerUnit(float pixels) { pixelsPerUnit_ = pixels; }

    /// Where its transparency lies apart from its colours: a texture of the same layout.
    const Ref<Texture2D>& alphaTexture() const { return alphaTexture_; }
    void setAlphaTexture(const Ref<Texture2D>& texture) { alphaTexture_ = texture; }

    /// Its place in the texture, in fractions of that.
    Rect textureRect() const;

private:
    Ref<Texture2D> texture_, alphaTexture_;
    Rect rect_;
    Vector2 pivot_{0.5f};
    Vector4 border_{0};
    float pixelsPerUnit_ = 100;
};

}  // namespace dorvo
