/*
 * Packs glyph pictures into a texture, in rows from the bottom up within columns 1024 pixels wide.
 * The height doubles from 256 to 4096, then columns are added up to a width of 4096; after that
 * only restart() makes room. Growing and restarting raise the generation.
 */
#include "engine/text/FontTexture.h"

#include <algorithm>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

constexpr int columnWidth = 1024, firstHeight = 256, largestSide = 4096;
constexpr Color32 empty{255, 255, 255, 0};

void copy(const Picture& from, Picture& to, int left, int bottom) {
    for (int y = 0; y < from.height(); ++y) std::copy_n(from.row(y), from.width(), to.row(bottom + y) + left);
}

}  // namespace

FontTexture::FontTexture() : Texture(Picture(columnWidth, firstHeight, empty)) { setName("Font Texture"); }

// The border is one pixel on each side: a shape of 10 by 12 takes up 12 by 14.
std::optional<Rect> FontTexture::add(const Picture& shape) {
    int width = shape.width() + 2, height = shape.height() + 2;
    // Nothing to show or too large for a column: an empty place, since starting anew wouldn't
    // help.
    if (shape.isEmpty() || width > columnWidth || height > largestSide) return Rect();
    if (!makeRoom(width, height)) return std::nullopt;
    int left = column_ + x_ + 1, bottom = y_ + 1;
    copy(shape, picture_, left, bottom);
    x_ += width;
    rowHeight_ = std::max(rowHeight_, height);
    extended(left, bottom, shape.width(), shape.height());
    return Rect{float(left), float(bottom), float(shape.width()), float(shape.height())};
}

bool FontTexture::makeRoom(int width, int height) {
    if (x_ + width > columnWidth) x_ = 0, y_ += rowHeight_, rowHeight_ = 0;
    if (y_ + height > largestSide) {
        if (picture_.width() == largestSide) return false;
        column_ += columnWidth;
        x_ = y_ = rowHeight_ = 0;
        grow(column_ + columnWidth, largestSide);
    }
    while (y_ + height > picture_.height()) grow(picture_.width(), picture_.height() * 2);
    return true;
}

void FontTexture::grow(int width, int height) {
    Picture larger(width, height, empty);
    // Pixel places stay valid, but as fractions of the larger size they change.
    copy(picture_, larger, 0, 0);
    picture_ = std::move(larger);
    ++generation_;
    changed();
}

void FontTexture::restart() {
    picture_ = Picture(columnWidth, firstHeight, empty);
    column_ = x_ = y_ = rowHeight_ = 0;
    ++generation_;
    changed();
}

void FontTexture::describe(ClassOf<FontTexture>& it) { it.extends<Texture>(); }
DORVO_CLASS(FontTexture);

}  // namespace dorvo
