/*
 * Keeps the smaller sizes of a picture in step with the picture itself. Each size is computed from
 * the one before it when first asked for, and stays until changed() drops them all and takes a new
 * version. Where pixels are merely added, extended() patches the sizes that exist and leaves the
 * version alone.
 */
#include "engine/drawing/Texture.h"

#include <algorithm>

#include "engine/drawing/Version.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

/// One pixel of a picture at half its size.
Color32 halved(const Picture& from, int x, int y) {
    // At an odd width or height the last column or row has no neighbour and is paired with itself:
    // in a picture 5 wide, x = 2 reads column 4 twice.
    int right = std::min(x * 2 + 1, from.width() - 1), above = std::min(y * 2 + 1, from.height() - 1);
    Color32 four[] = {from.at(x * 2, y * 2), from.at(right, y * 2), from.at(x * 2, above), from.at(right, above)};
    int r = 0, g = 0, b = 0, a = 0;  // what can't be seen lends no colour
    for (Color32 one : four) r += one.r * one.a, g += one.g * one.a, b += one.b * one.a, a += one.a;
    // One opaque red pixel among three clear ones gives full red at alpha (255 + 2) / 4 = 64.
    return a > 0 ? Color32(r / a, g / a, b / a, (a + 2) / 4) : Color32(four[0].r, four[0].g, four[0].b, 0);
}

}  // namespace

void Texture::changed() {
    version_ = nextVersion();
    reduced_.clear();
}

const Picture& Texture::reduced(int halvings) const {
    if (halvings == 0) return picture_;
    while (int(reduced_.size()) < halvings) {
        const Picture& from = reduced_.empty() ? picture_ : reduced_.back();
        // Rounding up keeps the odd edge, and a side of 1 stays 1: 5, 3, 2, 1, 1.
        Picture half((from.width() + 1) / 2, (from.height() + 1) / 2);
        for (int y = 0; y < half.height(); ++y)
            for (int x = 0; x < half.width(); ++x) half.at(x, y) = halved(from, x, y);
        half.spreadColors();
        reduced_.push_back(std::move(half));
    }
    return reduced_[halvings - 1];
}

void Texture::extended(int left, int bottom, int width, int height) {
    int right = left + width - 1, top = bottom + height - 1;
    const Picture* from = &picture_;
    for (Picture& half : reduced_) {
        // Both ends are inclusive: columns 5 to 7 touch 2 and 3 at half size, then 1.
        left /= 2, bottom /= 2, right /= 2, top /= 2;
        for (int y = bottom; y <= top; ++y)
            for (int x = left; x <= right; ++x) half.at(x, y) = halved(*from, x, y);
        from = &half;
    }
}

void Texture::describe(ClassOf<Texture>& it) {
    it.extends<Asset>();
    it.abstract();
    it.property("width", &Texture::width);
    it.property("height", &Texture::height);
    it.property("wrapMode", &Texture::wrap, &Texture::setWrap);
    it.property("filterMode", &Texture::filter, &Texture::setFilter);
    it.property(
        "anisoLevel", +[](Texture& self) { return self.anisotropy; },
        +[](Texture& self, int level) { self.anisotropy = level; });
}
DORVO_CLASS(Texture);

}  // namespace dorvo
