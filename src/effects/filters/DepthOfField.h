#pragma once
#include "effects/filters/DofFilter.h"
#include "engine/drawing/CameraHooks.h"

namespace dorvo {

/// Beside a camera: depth of field and nothing else, for as long as the component is enabled.
class DepthOfField : public Component, public ImageEffect {
public:
    static void describe(ClassOf<DepthOfField>& it);

    void onEnabled() override;
    void onDisabled() override { filter_->EnableDof(false); }
    void onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

private:
    Ref<Tolvane::DofFilter> filter_ = create<Tolvane::DofFilter>();  // it has the settings
};

}  // namespace dorvo
