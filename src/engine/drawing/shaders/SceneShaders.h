#pragma once
#include "engine/drawing/Shader.h"

namespace dorvo {

/// The shaders of scenery, each also with the endings "_m" and "_l":
///
///     dorvo/DorvoSceneShader          the texture times its renderer's lightmap; without one, lit by its normals
///     dorvo/DorvoSceneNormalShader    the same with the bumps of the normal map in "_FuncTex", but for the low level
///     dorvo/DorvoSceneShadowShader    the same as the first, with shadows, but for the low level
///     dorvo/DorvoReceiveShadow        nothing but the shadows, in "_ShadowColor"
///
/// The first two also come with "First" added, which is drawn before the others, and the first three with "AlphaBlend".
/// While "_FunctionID" is 2, "_FuncTex" is a second lightmap, to which "_FuncLerpValue" leads from 0 to 1.
///
/// While "_ShadowEnable" is 1, a place is in shadow when "_MatrixShadow" takes it behind what "_DepthTex" has seen. The
/// shadows' edges are softer at the high level than at the medium one, and hard at the low one.
void addSceneShaders(std::vector<Ref<Shader>>& shaders);

}  // namespace dorvo
