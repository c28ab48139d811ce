#pragma once
#include <vector>

#include "engine/drawing/Shader.h"

namespace dorvo {

// The shaders that run over a whole image, and the numbers of their passes. A blur is two passes: the one that is named
// goes from side to side, the next one up and down. All leave the image's alpha as it is.

/// "dorvo/DorvoFastBloomShader"
struct BloomPass {
    static constexpr int bright = 0;  ///< keeps what lies above "_Threshold"
    static constexpr int glow = 1;    ///< adds "_BloomTex0" and "_BloomTex1", times "_BloomTint"
    /// By the lists "_HBloomOffsets", "_VBloomOffsets" and "_BloomWeights", with 0 or 1 behind their names.
    static constexpr int closeBlur = 2, wideBlur = 4;
};

/// "dorvo/DorvoDofShader"
struct DofPass {
    /// Mixes in "_ColorLodRT" as far as a pixel of "_CameraDepthTexture" lies from "_Depth".
    static constexpr int focus = 0;
    /// The blurs have their sizes from "_BlurSizeArray", which has so many; all further ones are like the last.
    static constexpr int blurSizes = 4;
    /// The shader has passes for so many; the last serve for any more.
    static constexpr int blurs = 16;
    static constexpr int blur(int iteration) { return 2 * std::min(iteration, blurs - 1) + 1; }
};

/// "dorvo/DorvoPostProcessShader"
struct SimpleBloomPass {
    static constexpr int glow = 0;  ///< adds "_Bloom"
    static constexpr int bright = 1, blur = 2;
};

/// These three, and two with one pass each: "dorvo/DorvoColorGradingShader", and "dorvo/DorvoAntialiasingShader", which
/// smooths the edges whose contrast is above "_Threshold".
std::vector<Ref<Shader>> filterShaders();

}  // namespace dorvo
