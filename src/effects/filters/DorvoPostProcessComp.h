#pragma once
#include "effects/filters/FilterTools.h"
#include "engine/drawing/CameraHooks.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Beside a camera: a fixed bloom, for scenes that need nothing of `PostProcessingEffect`.
class DorvoPostProcessComp : public Component, public ImageEffect {
public:
    static void describe(ClassOf<DorvoPostProcessComp>& it);

    /// Shared by all; made on first use.
    static const Ref<Material>& s_ppMaterial();

    void onStart() override { s_ppMaterial(); }
    void onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

    bool bEnableBloom = true;
    int blurIterations = 1;
    int downsampleSize = 2;  ///< by how much the image is reduced to be blurred; at least 1

private:
    DivisorCheck divisors_;
};

}  // namespace dorvo
