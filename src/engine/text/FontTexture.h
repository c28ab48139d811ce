#pragma once
#include <optional>

#include "engine/drawing/Texture.h"

namespace dorvo {

/// The glyphs of a font that were asked for. Letters are white, with their shapes as alpha.
class FontTexture : public Texture {
public:
    static void describe(ClassOf<FontTexture>& it);
    FontTexture();

    /// Copies a shape in, with an empty border around it, and answers its place in pixels. The texture grows as far as
    /// it may; none when it is full.
    std::optional<Rect> add(const Picture& shape);
    /// Empty and small again: all places answered before are gone.
    void restart();
    /// Counts up when it grows or starts anew: meshes that were made before point to wrong parts of it.
    std::uint32_t generation() const { return generation_; }

private:
    bool makeRoom(int width, int height);
    void grow(int width, int height);

    // Rows fill a column from the bottom up; then the next column begins.
    int column_ = 0, x_ = 0, y_ = 0, rowHeight_ = 0;
    std::uint32_t generation_ = 0;
};

}  // namespace dorvo
