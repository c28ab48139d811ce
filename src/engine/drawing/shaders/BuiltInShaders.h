#pragma once
#include <vector>

#include "engine/drawing/Shader.h"

namespace dorvo {

/// The shader of everything on a canvas that has no material of its own.
inline constexpr const char* plainShaderName = "dorvo/DorvoPlainShader";
/// The same for sprites in the world, which a mask may clip.
inline constexpr const char* spriteShaderName = "dorvo/DorvoSpriteShader";
/// Takes the alpha from a texture apart from the colours.
inline constexpr const char* alphaSplitKeyword = "DORVO_ETC1_EXTERNAL_ALPHA";
/// Shows the backs of triangles too, where the shader leaves them out.
inline constexpr const char* twoSidedKeyword = "DORVO_TWO_SIDED";

std::vector<Ref<Shader>> builtInShaders();

}  // namespace dorvo
