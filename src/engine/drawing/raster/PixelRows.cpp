/*
 * Works on rows of packed pixels with plain loops over words, which the public functions reach by
 * viewing `Color32` lists as `Word` lists. `over` and `mix` hold the arithmetic: they split a
 * pixel into red with blue and green with alpha, weigh both halves and join them again. Laying
 * over divides by 255, mixing by 256.
 */
#include "engine/drawing/raster/PixelRows.h"

#include "engine/drawing/raster/Lanes.h"

namespace dorvo::pixels {
namespace {

/// A pixel in one word: red is the lowest byte, alpha the highest. Two channels at a time are worked on, each in its
/// own half of a word, so that no product runs into its neighbour.
using Word = std::uint32_t __attribute__((may_alias));
constexpr Word both = 0xff00ff;

Word* words(Color32* colors) { return reinterpret_cast<Word*>(colors); }
const Word* words(const Color32* colors) { return reinterpret_cast<const Word*>(colors); }

/// A product of two bytes divided by 255 and rounded.
DORVO_INLINE Word part(Word product) { return (product + 128 + ((product + 128) >> 8)) >> 8; }

DORVO_INLINE Word over(Word under, Word redBlue, Word green, Word alpha) {
    Word rest = 255 - alpha;
    Word rb = redBlue * alpha + (under & both) * rest + 0x800080;
    // The 255 put in alpha's place keeps an opaque pixel opaque: 255 * alpha + 255 * rest is 255
    // again after the division. The 0x80 in either half rounds.
    Word ga = (green | 0xff0000) * alpha + ((under >> 8) & both) * rest + 0x800080;
    rb = ((rb + ((rb >> 8) & both)) >> 8) & both;
    // Green and alpha belong in the upper byte of their halves, so the shift back down is left
    // out.
    ga = (ga + ((ga >> 8) & both)) & 0xff00ff00;
    return rb | ga;
}

DORVO_INLINE Word mix(Word first, Word second, Word weight) {
    // A weight of 0 gives exactly the first pixel and 256 exactly the second. Channels of 100 and
    // 200 with weight 64 give (100 * 192 + 200 * 64) / 256 = 125.
    Word rest = 256 - weight;
    Word rb = (((first & both) * rest + (second & both) * weight) >> 8) & both;
    Word ga = (((first >> 8) & both) * rest + ((second >> 8) & both) * weight) & 0xff00ff00;
    return rb | ga;
}

DORVO_WIDEST void fillWords(Word* pixels, Word color, int count) {
    for (int i = 0; i < count; ++i) pixels[i] = color;
}

DORVO_WIDEST void layOverWords(Word* __restrict under, const Word* __restrict colors, int count) {
    for (int i = 0; i < count; ++i)
        under[i] = over(under[i], colors[i] & both, (colors[i] >> 8) & 255, colors[i] >> 24);
}

DORVO_WIDEST void layOverTinted(Word* __restrict under, const Word* __restrict colors, Word tint, int count) {
    Word r = tint & 255, g = tint >> 8 & 255, b = tint >> 16 & 255, a = tint >> 24;
    for (int i = 0; i < count; ++i) {
        Word color = colors[i];
        Word redBlue = part((color & 255) * r) | part((color >> 16 & 255) * b) << 16;
        // The tint's alpha thins the pixel's own: 128 and 128 give 64.
        under[i] = over(under[i], redBlue, part((color >> 8 & 255) * g), part((color >> 24) * a));
    }
}

DORVO_WIDEST void mixWords(Word* __restrict mixed, const Word* first, const Word* second, Word weight, int count) {
    for (int i = 0; i < count; ++i) mixed[i] = mix(first[i], second[i], weight);
}

DORVO_WIDEST void pickWords(Word* __restrict picked, const Word* __restrict row, const std::int32_t* __restrict columns,
                            const std::uint32_t* __restrict weights, int count) {
    // The right neighbour is read even when its weight is 0, so `row` must reach one pixel past
    // the largest column.
    for (int i = 0; i < count; ++i) picked[i] = mix(row[columns[i]], row[columns[i] + 1], weights[i]);
}

// Alpha is made unsigned before the shift, as 128 or more would not fit into a signed int 24 bits
// up.
Word word(Color32 color) { return color.r | color.g << 8 | color.b << 16 | Word(color.a) << 24; }

}  // namespace

void fill(Color32* pixels, Color32 color, int count) { fillWords(words(pixels), word(color), count); }
void layOver(Color32* under, const Color32* colors, Color32 tint, int count) {
    if (tint == Color32())
        layOverWords(words(under), words(colors), count);
    else
        layOverTinted(words(under), words(colors), word(tint), count);
}
void mixRows(Color32* mixed, const Color32* first, const Color32* second, std::uint32_t weight, int count) {
    mixWords(words(mixed), words(first), words(second), weight, count);
}
void pickColumns(Color32* picked, const Color32* row, const std::int32_t* columns, const std::uint32_t* weights,
                 int count) {
    pickWords(words(picked), words(row), columns, weights, count);
}

}  // namespace dorvo::pixels
