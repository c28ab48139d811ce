#pragma once
#include <cstdint>

#include "engine/object/Math.h"

/// What the painter does to many neighbouring pixels at once. These are the loops that a frame's time goes into: they
/// are written so that the compiler turns them into wide instructions, and the widest that the machine has are used.
namespace dorvo::pixels {

inline Color32 times(Color32 one, Color32 other) {
    auto part = [](int a, int b) { return (a * b + 127) / 255; };
    return {part(one.r, other.r), part(one.g, other.g), part(one.b, other.b), part(one.a, other.a)};
}

void fill(Color32* pixels, Color32 color, int count);
/// Lays colours, multiplied by one more, over opaque pixels, as far as their alpha goes.
void layOver(Color32* under, const Color32* colors, Color32 tint, int count);
/// Of two rows, `weight` of 256 parts the second.
void mixRows(Color32* mixed, const Color32* first, const Color32* second, std::uint32_t weight, int count);
/// Takes each pixel from between two neighbours of a row, `weights` of 256 parts the right one.
void pickColumns(Color32* picked, const Color32* row, const std::int32_t* columns, const std::uint32_t* weights,
                 int count);

}  // namespace dorvo::pixels
