/*
 * Loads, reads, writes and encodes the pixels of a texture, and refuses what doesn't fit or may no
 * longer be read. Reading and writing pixels rests on a chain of checks: pixels() for readability,
 * requirePixel() for the position, requireBlock() for the extent. Writers alter the picture but
 * leave its version and smaller sizes as they were, so apply() has to follow a batch of writes.
 * Loading and resizing replace the whole picture and announce the change themselves.
 */
#include "engine/drawing/Texture2D.h"

#include "engine/drawing/Drawing.h"
#include "engine/object/ClassOf.h"
#include "engine/script/ScriptWeight.h"

namespace dorvo {
namespace {

Picture whitePicture(int width, int height) {
    // Checked before the picture is made, so an oversized request fails without allocating its
    // pixels.
    if (!Picture::fits(width, height))
        throw ArgumentError("a texture of " + std::to_string(width) + " by " + std::to_string(height) +
                            " pixels is too large");
    return Picture(width, height, {255, 255, 255});
}

}  // namespace

Texture2D::Texture2D(int width, int height, Format format, std::optional<bool>)
    : Texture(whitePicture(width, height)), format_(format) {}

const Ref<Texture2D>& Texture2D::white() {
    static Ref<Texture2D> white;
    if (!white) {
        white = create<Texture2D>(1, 1);
        white->setName("white");
        // The static reference would otherwise outlive the engine's end; a call after that makes a
        // new texture.
        atEnd([] { white = nullptr; });
    }
    return white;
}

bool Texture2D::load(const Bytes& file) {
    // Decoded into a picture of its own, so a file that can't be read leaves the old one in place.
    std::optional<Picture> picture = Picture::decode(file);
    if (picture) load(std::move(*picture));
    return picture.has_value();
}

void Texture2D::load(Picture picture) {
    picture_ = std::move(picture);
    // Counted after the picture was taken over, so width() and height() are the new ones: 100 by
    // 50 pixels add 5000 times the size of a Color32.
    ScriptWeight::add(sizeof(Color32) * width() * height());
    changed();
}

Bytes Texture2D::toPng() const {
    // Called only for its check: it throws when the readable copy was given up.
    pixels();
    return picture_.toPng();
}
Bytes Texture2D::toJpeg(int quality) const {
    pixels();
    return picture_.toJpeg(quality);
}

const std::vector<Color32>& Texture2D::pixels() const {
    if (!readable_) throw ArgumentError("the texture " + name() + " gave up its readable copy");
    return picture_.pixels;
}

void Texture2D::requirePixel(int x, int y) const {
    pixels();
    if (x < 0 || y < 0 || x >= width() || y >= height())
        throw ArgumentError("the texture " + name() + " has no pixel " + std::to_string(x) + ", " + std::to_string(y));
}

Color Texture2D::pixel(int x, int y) const {
    requirePixel(x, y);
    return picture_.at(x, y);
}

void Texture2D::setPixel(int x, int y, Color color) {
    requirePixel(x, y);
    picture_.at(x, y) = color;
}

void Texture2D::setPixels(std::vector<Color32> pixels) {
    // The count must match exactly, because the picture keeps its width and height and only its
    // pixels are swapped. Asking through pixels() also refuses an unreadable texture.
    if (pixels.size() != this->pixels().size())
        throw ArgumentError("the texture " + name() + " has " + std::to_string(picture_.pixels.size()) +
                            " pixels, not " + std::to_string(pixels.size()));
    picture_.pixels = std::move(pixels);
}

void Texture2D::requireBlock(int x, int y, int width, int height) const {
    // The corner must be an existing pixel even when the block is empty.
    requirePixel(x, y);
    // Subtracting can't overflow, as x + width could: x is already known to lie inside. In a
    // texture 8 wide, a block at x = 5 may be at most 3 wide.
    if (width < 0 || height < 0 || width > this->width() - x || height > this->height() - y)
        throw ArgumentError("the block of pixels reaches outside of the texture " + name());
}

std::vector<Color32> Texture2D::block(int x, int y, int width, int height) const {
    requireBlock(x, y, width, height);
    std::vector<Color32> block(std::size_t(width) * height);
    for (int row = 0; row < height; ++row) std::copy_n(picture_.row(y + row) + x, width, block.data() + row * width);
    return block;
}

void Texture2D::setBlock(int x, int y, int width, int height, const std::vector<Color32>& pixels) {
    requireBlock(x, y, width, height);
    if (pixels.size() != std::size_t(width) * height) throw ArgumentError("the pixels don't fill their block");
    for (int row = 0; row < height; ++row) std::copy_n(pixels.data() + row * width, width, picture_.row(y + row) + x);
}

void Texture2D::readPixels(Rect source, int x, int y) {
    Picture piece = Drawing::read(RenderTexture::active() ? RenderTexture::active() : nullptr, source);
    // This format has no alpha, so whatever the target held there is made opaque.
    if (format_ == Format::rgb24)
        for (Color32& pixel : piece.pixels) pixel.a = 255;
    // A piece that would reach over the edge is refused whole, before any pixel is written.
    setBlock(x, y, piece.width(), piece.height(), piece.pixels);
}

void Texture2D::resize(int width, int height) {
    pixels();
    // The temporary texture brings the size check and the white filling of the constructor; only
    // its picture is taken, so this texture keeps its own format.
    load(std::move(create<Texture2D>(width, height)->picture_));
}

void Texture2D::apply(bool giveUpReading) {
    // Only the flag changes. The pixels stay in memory, since drawing still needs them.
    if (giveUpReading) readable_ = false;
    changed();
}

void Texture2D::describe(ClassOf<Texture2D>& it) {
    it.extends<Texture>();
    it.constructor<int, int>();
    it.constructor<int, int, Format, std::optional<bool>>();
    it.staticProperty("whiteTexture", +[] { return white(); });
    it.property("format", &Texture2D::format);
    it.property("isReadable", &Texture2D::isReadable);
    it.operation("LoadImage", +[](Texture2D& self, Bytes file) { return self.load(file); });
    it.operation("EncodeToPNG", &Texture2D::toPng);
    // A default argument isn't part of a function's type, so the 75 has to be supplied here once
    // more.
    it.operation(
        "EncodeToJPG", +[](Texture2D& self, std::optional<int> quality) { return self.toJpeg(quality.value_or(75)); });
    it.operation("GetPixel", &Texture2D::pixel);
    it.operation("SetPixel", &Texture2D::setPixel);
    it.operation("GetPixels32", &Texture2D::pixels);
    it.operation("SetPixels32", &Texture2D::setPixels);
    it.operation("ReadPixels", &Texture2D::readPixels);
    it.operation("Resize", &Texture2D::resize);
    it.operation("Apply", +[](Texture2D& self) { self.apply(); });
}
DORVO_CLASS(Texture2D);

}  // namespace dorvo
