#pragma once
#include "engine/drawing/Texture.h"

namespace dorvo {

/// A picture that is loaded from a file or written pixel by pixel.
class Texture2D : public Texture {
public:
    static void describe(ClassOf<Texture2D>& it);

    /// Only the name of a format is kept: every texture has 8 bits a channel.
    enum class Format {
        alpha8 = 1,
        argb4444 = 2,
        rgb24 = 3,
        rgba32 = 4,
        argb32 = 5,
        dxt5 = 12,
        rgba4444 = 13,
        etc2 = 47
    };

    Texture2D() : Texture2D(0, 0) {}
    /// Smaller versions for drawing it small are made when they are needed, whether they are asked for or not.
    Texture2D(int width, int height, Format format = Format::rgba32, std::optional<bool> mipmaps = {});
    explicit Texture2D(Picture picture) : Texture(std::move(picture)) {}
    /// One white pixel, for whatever has no texture.
    static const Ref<Texture2D>& white();

    Format format() const { return format_; }

    /// Takes over a PNG or JPEG file, its size included. False, and nothing changes, when it can't be read.
    bool load(const Bytes& file);
    void load(Picture picture);
    Bytes toPng() const;
    Bytes toJpeg(int quality = 75) const;

    // Pixels, the bottom row first. What is written shows after `apply`. An unreadable texture or a position outside
    // fails with an `ArgumentError`.
    Color pixel(int x, int y) const;
    void setPixel(int x, int y, Color color);
    const std::vector<Color32>& pixels() const;
    void setPixels(std::vector<Color32> pixels);
    // The same for a rectangle of them.
    std::vector<Color32> block(int x, int y, int width, int height) const;
    void setBlock(int x, int y, int width, int height, const std::vector<Color32>& pixels);
    /// Takes a rectangle of the active render texture, or of the screen as it was last drawn, to a place of its own.
    void readPixels(Rect source, int x, int y);
    /// Its pixels are lost.
    void resize(int width, int height);
    /// Shows what was written. A texture that gives up its readable copy is still shown and can be loaded anew.
    void apply(bool giveUpReading = false);
    bool isReadable() const { return readable_; }

private:
    void requirePixel(int x, int y) const;
    void requireBlock(int x, int y, int width, int height) const;

    Format format_ = Format::rgba32;
    bool readable_ = true;
};

}  // namespace dorvo
