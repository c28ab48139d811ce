#pragma once
#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/drawing/Shader.h"

namespace dorvo {

/// "Painter/Painter" for painting on a photo, "Painter/Magic" for setting one in motion, and "Painter/RT", which moves
/// the coordinates of its source by "_ScaleOffset". The classes that draw with them name their passes.
///
/// A stamp has its middle on its place, and turns clockwise by radians.
std::vector<Ref<Shader>> paintShaders();

/// How a flow texture keeps a motion: x in red and y in green, each from -1 to 1 around a half. A byte has no exact
/// half, so both bytes beside it stand still.
namespace flow {

inline float ofByte(int byte) { return float(byte > 127 ? byte - 128 : byte - 127) * (1 / 127.0f); }
inline int toByte(float part) {
    int steps = int(std::lround(std::clamp(part, -1.0f, 1.0f) * 127));
    return steps < 0 ? 127 + steps : 128 + steps;
}
inline Vector2 of(Color32 pixel) { return {ofByte(pixel.r), ofByte(pixel.g)}; }
inline Color32 toPixel(Vector2 motion) { return {toByte(motion.x), toByte(motion.y), 128, 128}; }

}  // namespace flow
}  // namespace dorvo
