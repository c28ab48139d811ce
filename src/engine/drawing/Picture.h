#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// Pixels in rows, the bottom row first. Plain data: a worker may fill one.
class Picture {
public:
    Picture() = default;
    Picture(int width, int height, Color32 fill = {0, 0, 0, 0});

    /// The largest picture that a file or a script may ask for: 8,192 pixels a side, 4,096 by 4,096 in all.
    static bool fits(std::int64_t width, std::int64_t height) {
        return width <= 8192 && height <= 8192 && (width <= 0 || height <= 0 || width * height <= 4096 * 4096);
    }

    int width() const { return width_; }
    int height() const { return height_; }
    bool isEmpty() const { return pixels.empty(); }
    Color32* row(int y) { return pixels.data() + std::size_t(y) * width_; }
    const Color32* row(int y) const { return pixels.data() + std::size_t(y) * width_; }
    Color32& at(int x, int y) { return row(y)[x]; }
    Color32 at(int x, int y) const { return row(y)[x]; }

    /// Gives pixels that can't be seen the colour of their neighbours. Drawn larger or smaller, the picture would get a
    /// rim of whatever colour hides in them otherwise.
    void spreadColors();

    /// From the bytes of a PNG or JPEG file, with its colours spread; none when they are neither, broken or cut short,
    /// or claim a size that doesn't fit.
    static std::optional<Picture> decode(const Bytes& file);
    Bytes toPng() const;
    /// Without its alpha. The quality goes from 1 to 100.
    Bytes toJpeg(int quality = 75) const;

    std::vector<Color32> pixels;

private:
    int width_ = 0, height_ = 0;
};

}  // namespace dorvo
