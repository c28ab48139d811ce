#pragma once
#include "engine/drawing/Shader.h"

namespace dorvo {

/// The shaders of characters, drawn like a cartoon: "dorvo/DorvoRoleShader" and "dorvo/DorvoRoleShaderAlphaBlend", each
/// also with "_m" and "_l"; "dorvo/DorvoQuzoRole" and "dorvo/DorvoQuzoRoleAlpha", which are the two high ones under
/// other names; and "dorvo/DorvoRoleDepthShader", which draws depths only. The medium level has no gloss. The low one
/// has no edge either, and is lit at its vertices.
///
///     _WorldLightDir       toward the light
///     _ShadeColor          multiplies the side that is turned away
///     _FunctionVector      x: 0 plain, 1 glossy, 2 dissolving; y: 1 draws an edge, of _EdgeWidth and _EdgeColor
///     _FuncTex             glossy: how much, in its red. Dissolving: the darkest spots go first
///     _ReflTex             glossy: what is mirrored, as a ball would show it
///     _DissolvedTime       all is there up to 0, and nothing from 1.2 on
///     _DissolveSpan        above 0, _FuncTex isn't on the mesh but stands on its origin, that high, facing the camera:
///                          a hole goes through all layers at once, and shows no skull under the hair
///     _MaskDiyTex          lights up where it has the channels of _MaskChannel, for as many seconds as its w says
///
/// With the keyword "TL_BODY_DIY" the red, green and blue of "_MaskTex" are the regions 1, 2 and 3; without that
/// texture all of it is region 1.
///
///     _MaskBaseDiyColorN       dyes the region, as far as its alpha goes
///     _MaskDecalDiyTex         the three decals, one in each channel
///     _MaskDecalDiyColorN      the colour of the decal that is repeated over the region
///     _MaskDecalDiyUVScaleN    how often
///
/// "dorvo/DiyBodyMerger" makes such a texture of "_DecalTex1" to "_DecalTex3": what is bright and solid counts.
void addRoleShaders(std::vector<Ref<Shader>>& shaders);

}  // namespace dorvo
