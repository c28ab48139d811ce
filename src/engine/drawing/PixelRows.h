#pragma once
#include <cstdint>

#include "engine/object/Math.h"

/// What the painter does to many neighbouring pixels at once. These are the loops that a frame's time goes into: they
/// are written so that the compiler turns them into wide instructions, and the widest that the machine has are used.
namespace dorvo::pixels {

void fill(Color32* pixels, Color32 color, int count);
/// Lays colours over what is there, as far as their alpha goes.
void layOver(Color32* under, const Color32* colors, int count);
/// The same, multiplied by one colour first.
void layOver(Color32* under, const Color32* colors, Color32 tint, int count);
/// Adds light.
void add(Color32* under, const Color32* colors, int count);
void multiply(Color32* colors, Color32 tint, int count);
/// Of two rows, `weight` of 256 parts the second.
void mixRows(Color32* mixed, const Color32* first, const Color32* second, std::uint32_t weight, int count);
/// Takes each pixel from between two neighbours of a row, `weights` of 256 parts the right one.
void pickColumns(Color32* picked, const Color32* row, const std::int32_t* columns, const std::uint32_t* weights,
                 int count);

}  // namespace dorvo::pixels
