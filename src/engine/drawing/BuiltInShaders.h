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

std::vector<Ref<Shader>> builtInShaders();

}  // namespace dorvo
