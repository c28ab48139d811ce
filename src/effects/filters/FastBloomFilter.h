#pragma once
#include <vector>

#include "effects/filters/FilterTools.h"
#include "effects/filters/IBaseFilter.h"
#include "engine/drawing/Camera.h"

namespace dorvo::Tolvane {

/// Lets what is bright glow: a close halo and a wide one, both blurred at a fraction of the image's size.
class FastBloomFilter : public Object, public IBaseFilter {
public:
    static void describe(ClassOf<FastBloomFilter>& it);

    /// The taps of a blur: how far each lies from the pixel, in texture coordinates, and how much it counts.
    struct Kernel {
        std::vector<float> horizontal, vertical, weights;
    };

    /// The camera whose size the kernels are made for. Without one the filter draws nothing.
    void InitCamera(const Ref<Camera>& camera) { m_Camera = camera; }
    const Ref<Camera>& GetCamera() const { return m_Camera; }

    bool EnableFastBloom(bool enable);
    bool IsFastBloomEnabled() const { return bool(bloomMaterial); }
    bool EnableFilter(bool enable) override { return EnableFastBloom(enable); }
    void Filter(const Ref<RenderTexture>& src, const Ref<RenderTexture>& dest) override;

    /// What is brighter than this glows.
    float luminanceThreshold() const { return m_luminanceThreshold; }
    void setLuminanceThreshold(float threshold);
    /// By how much the image is reduced first. Anything below 3 is 2.
    int downSample() const { return m_downSample; }
    void setDownSample(int divisor);
    /// How far apart the taps lie.
    float blurSpread() const { return m_blurSpread; }
    void setBlurSpread(float spread);
    Color bloomTint() const { return m_bloomTint; }
    void setBloomTint(Color tint);
    // The weights of the taps follow a bell curve: a factor on all, its middle and its width.
    float gaussMultiplier() const { return m_gaussMultiplier; }
    void setGaussMultiplier(float multiplier);
    float gaussMean() const { return m_gaussMean; }
    void setGaussMean(float mean);
    float gaussStdDev() const { return m_gaussStdDev; }
    void setGaussStdDev(float deviation);

    /// Setters and a new size of the camera do this by themselves.
    void RebuildBloomData();
    /// Both are empty while the settings would divide by zero.
    const Kernel& closeKernel() const { return close_; }
    const Kernel& wideKernel() const { return wide_; }

private:
    static constexpr int bloomSize0 = 7, bloomSize1 = 15;

    Kernel kernel(int taps, glm::ivec2 size, float spread) const;
    glm::ivec2 cameraSize() const;
    void blur(const Ref<RenderTexture>& source, const Ref<RenderTexture>& target, int pass);
    void setKernel(const Kernel& kernel, const std::string& number);

    float m_luminanceThreshold = 0.6f;
    int m_downSample = 2;
    float m_blurSpread = 0.6f;
    Color m_bloomTint{0.5f, 0.5f, 0.5f, 1};
    float m_gaussMultiplier = 0.4f, m_gaussMean = 0, m_gaussStdDev = 0.8f;

    Kernel close_, wide_;
    glm::ivec2 builtFor_{0, 0};
    DivisorCheck divisors_;
    Ref<Camera> m_Camera;
    Ref<Material> bloomMaterial;  // held while it is on
};

}  // namespace dorvo::Tolvane
