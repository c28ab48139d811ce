/*
 * Draws bloom from two blurs of an image's bright parts, a close one at half the reduced size and
 * a wide one at a quarter. `RebuildBloomData()` computes the offsets and weights of both ahead,
 * when a setting or the camera's size changes, and `Filter()` only hands them to the material.
 * Empty weights mean that the settings allow no bloom, and then the image is copied.
 */
#include "effects/filters/FastBloomFilter.h"

#include <cmath>
#include <numbers>

#include "engine/drawing/Drawing.h"
#include "engine/drawing/shaders/FilterShaders.h"
#include "engine/object/Finite.h"

namespace dorvo {
namespace Tolvane {

bool FastBloomFilter::EnableFastBloom(bool enable) {
    bloomMaterial = switchedMaterial(enable, bloomMaterial, "PostEffects/FastBloom");
    // Takes up a camera that was given before the switch.
    if (bloomMaterial) RebuildBloomData();
    return IsFastBloomEnabled();
}

void FastBloomFilter::setLuminanceThreshold(float threshold) {
    m_luminanceThreshold = finite(threshold, "luminanceThreshold");
    RebuildBloomData();
}

void FastBloomFilter::setDownSample(int divisor) {
    // A divisor of 0 or -3 becomes 2, so the divisions by it are sound and the image is always
    // reduced.
    m_downSample = std::max(divisor, 2);
    RebuildBloomData();
}

void FastBloomFilter::setBlurSpread(float spread) {
    m_blurSpread = finite(spread, "blurSpread");
    RebuildBloomData();
}

void FastBloomFilter::setBloomTint(Color tint) {
    m_bloomTint = finite(tint, "bloomTint");
    RebuildBloomData();
}

void FastBloomFilter::setGaussMultiplier(float multiplier) {
    m_gaussMultiplier = finite(multiplier, "gaussMultiplier");
    RebuildBloomData();
}

void FastBloomFilter::setGaussMean(float mean) {
    m_gaussMean = finite(mean, "gaussMean");
    RebuildBloomData();
}

void FastBloomFilter::setGaussStdDev(float deviation) {
    m_gaussStdDev = finite(deviation, "gaussStdDev");
    RebuildBloomData();
}

glm::ivec2 FastBloomFilter::cameraSize() const {
    Rect pixels = m_Camera->pixelRect();
    return {int(pixels.width), int(pixels.height)};
}

void FastBloomFilter::RebuildBloomData() {
    if (!m_Camera) return;
    // Noted before the check below, so that a size that fails it isn't tried again in each frame.
    builtFor_ = cameraSize();
    glm::ivec2 reduced = builtFor_ / m_downSample;
    // Emptied first, so a failed check leaves no old kernel to draw with.
    close_ = wide_ = {};
    // The wide blur has a quarter of the reduced size: 4 pixels leave 1, but 3 would leave 0 to
    // divide by in `kernel()`. The deviation is tested squared because the square of a tiny one
    // can itself become 0.
    bool sound = std::min(reduced.x, reduced.y) >= 4 && m_gaussStdDev * m_gaussStdDev > 0;
    if (!divisors_.passes(sound, "FastBloomFilter: gaussStdDev is 0, or downSample leaves no pixels")) return;
    // For a camera of 1920 by 1080 and a divisor of 2, the reduced size is 960 by 540, the close
    // blur has 480 by 270 and the wide one 240 by 135.
    close_ = kernel(bloomSize0, reduced / 2, m_blurSpread);
    wide_ = kernel(bloomSize1, reduced / 4, 2 * m_blurSpread);
}

// Samples a Gauss curve at even steps on both sides of the centre. The offsets are fractions of
// the texture's size, the weights depend on the place from -1 to 1. With 5 taps the reach is 2 and
// the places are -1, -0.5, 0, 0.5 and 1, less the mean. The weights aren't scaled to add up to 1,
// so `gaussMultiplier` sets the strength of the glow. `taps` must be at least 2, or the reach is 0
// and divides.
FastBloomFilter::Kernel FastBloomFilter::kernel(int taps, glm::ivec2 size, float spread) const {
    Kernel made;
    float variance = m_gaussStdDev * m_gaussStdDev;
    float peak = m_gaussMultiplier / std::sqrt(2 * std::numbers::pi_v<float> * variance);
    for (int reach = taps / 2, step = -reach; step <= reach; ++step) {
        made.horizontal.push_back(step * spread / size.x);
        made.vertical.push_back(step * spread / size.y);
        float off = float(step) / reach - m_gaussMean;
        made.weights.push_back(peak * std::exp(-off * off / (2 * variance)));
    }
    return made;
}

void FastBloomFilter::Filter(const Ref<RenderTexture>& src, const Ref<RenderTexture>& dest) {
    if (!bloomMaterial || !m_Camera) return;
    // The offsets depend on the camera's size, so a resized view needs new ones before it is
    // drawn.
    if (cameraSize() != builtFor_) RebuildBloomData();
    if (close_.weights.empty()) return Drawing::copy(src, dest);

    bloomMaterial->set("_BloomTint", m_bloomTint);
    bloomMaterial->set("_Threshold", m_luminanceThreshold);
    int width = src->width() / m_downSample, height = src->height() / m_downSample;
    BorrowedTexture bright("FastBloom DownSample", width, height);
    Drawing::pass(src, bright.texture, *bloomMaterial, BloomPass::bright);

    BorrowedTexture close("FastBloom Bloom0", width / 2, height / 2);
    setKernel(close_, "0");
    blur(bright.texture, close.texture, BloomPass::closeBlur);

    BorrowedTexture wide("FastBloom Bloom1", width / 4, height / 4);
    setKernel(wide_, "1");
    // Starts from the close blur, not from the bright parts, so the two blurs add up.
    blur(close.texture, wide.texture, BloomPass::wideBlur);

    bloomMaterial->set("_BloomTex0", close.texture);
    bloomMaterial->set("_BloomTex1", wide.texture);
    Drawing::pass(src, dest, *bloomMaterial, BloomPass::glow);
}

// Both kernels live in one material; the number at the end of the names keeps them apart.
void FastBloomFilter::setKernel(const Kernel& kernel, const std::string& number) {
    bloomMaterial->setNumbers("_HBloomOffsets" + number, kernel.horizontal);
    bloomMaterial->setNumbers("_VBloomOffsets" + number, kernel.vertical);
    bloomMaterial->setNumbers("_BloomWeights" + number, kernel.weights);
}

// Needs two passes in a row in the shader, the second being `pass + 1`. The texture between them
// is made after `target`, so the first pass already does the reduction.
void FastBloomFilter::blur(const Ref<RenderTexture>& source, const Ref<RenderTexture>& target, int pass) {
    BorrowedTexture across("FastBloom TempBlurRT", *target);
    Drawing::pass(source, across.texture, *bloomMaterial, pass);
    Drawing::pass(across.texture, target, *bloomMaterial, pass + 1);
}

void FastBloomFilter::describe(ClassOf<FastBloomFilter>& it) {
    using Self = FastBloomFilter;
    it.extends<Object>();
    it.constructor<>();
    it.operation("InitCamera", &Self::InitCamera);
    it.operation("GetCamera", &Self::GetCamera);
    it.operation("EnableFastBloom", &Self::EnableFastBloom);
    it.operation("IsFastBloomEnabled", &Self::IsFastBloomEnabled);
    it.operation("EnableFilter", &Self::EnableFilter);
    it.operation("Filter", &Self::Filter);
    // These fields have setters so that a script's assignment also rebuilds the kernels.
    it.field("luminanceThreshold", &Self::luminanceThreshold, &Self::setLuminanceThreshold);
    it.field("downSample", &Self::downSample, &Self::setDownSample);
    it.field("blurSpread", &Self::blurSpread, &Self::setBlurSpread);
    it.field("bloomTint", &Self::bloomTint, &Self::setBloomTint);
    it.field("gaussMultiplier", &Self::gaussMultiplier, &Self::setGaussMultiplier);
    it.field("gaussMean", &Self::gaussMean, &Self::setGaussMean);
    it.field("gaussStdDev", &Self::gaussStdDev, &Self::setGaussStdDev);
    it.holds(&Self::m_Camera, &Self::bloomMaterial);
}

}  // namespace Tolvane

DORVO_CLASS(Tolvane::FastBloomFilter);

}  // namespace dorvo
