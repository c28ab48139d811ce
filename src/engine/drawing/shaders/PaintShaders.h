#pragma once
#include <vector>

#include "engine/drawing/Shader.h"

namespace dorvo {

/// "Painter/Painter" for painting on a photo, "Painter/Magic" for setting one in motion, and "Painter/RT", which moves
/// the coordinates of its source by "_ScaleOffset". The classes that draw with them name their passes.
///
/// A stamp has its middle on its place, and turns clockwise by radians.
std::vector<Ref<Shader>> paintShaders();

}  // namespace dorvo
