#pragma once
#include <optional>
#include <vector>

#include "effects/filters/FilterTools.h"
#include "effects/filters/IBaseFilter.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/shaders/FilterShaders.h"

namespace dorvo::Tolvane {

/// Depth of field: keeps sharp what lies at one distance from the camera, and blurs what lies before and behind.
class DofFilter : public Object, public IBaseFilter {
public:
    static void describe(ClassOf<DofFilter>& it);

    /// The camera whose depth it reads. Without one the filter draws nothing.
    void InitCamera(const Ref<Camera>& camera) { m_Camera = camera; }
    const Ref<Camera>& GetCamera() const { return m_Camera; }

    /// Switches the camera's depth texture with it.
    bool EnableDof(bool enable);
    bool IsDofEnabled() const { return bool(m_DofMaterial); }
    bool EnableFilter(bool enable) override { return EnableDof(enable); }
    void Filter(const Ref<RenderTexture>& src, const Ref<RenderTexture>& dest) override;

    int Iterations = 1;       ///< how often it blurs
    float BlurSpread = 0.6f;  ///< each of the first four blurs is wider by this much
    int DownSample = 2;       ///< by how much the image is reduced to be blurred; at least 1
    float Depth = 50;         ///< the distance that is sharp
    float Range = 100;        ///< this far from there the blur is whole
    float Anim = 1;           ///< fades the effect, from 0 to 1

private:
    /// Another texture takes its place.
    void blur(std::optional<BorrowedTexture>& image);

    std::vector<float> m_BlurSizeArray = std::vector<float>(DofPass::blurSizes);
    DivisorCheck divisors_;
    Ref<Camera> m_Camera;
    Ref<Material> m_DofMaterial;  // held while it is on
};

}  // namespace dorvo::Tolvane
