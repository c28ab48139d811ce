#pragma once
#include "effects/filters/ColorGradingFilter.h"
#include "effects/filters/DofFilter.h"
#include "effects/filters/FastBloomFilter.h"
#include "engine/drawing/CameraHooks.h"

namespace dorvo::Tolvane {

/// Beside a camera: runs bloom, colour grading and depth of field over its image, in this order. With no filter on it
/// disables itself, and costs nothing until one is switched on again.
class PostProcessingEffect : public Component, public ImageEffect {
public:
    static void describe(ClassOf<PostProcessingEffect>& it);

    // Each is made when it is first asked for.
    const Ref<FastBloomFilter>& GetFastBloomFilter();
    const Ref<ColorGradingFilter>& GetColorGradingFilter();
    const Ref<DofFilter>& GetDofFilter();

    bool SupportFastBloom() { return IsFilterSupport(GetFastBloomFilter()); }
    bool SupportColorGrading() { return IsFilterSupport(GetColorGradingFilter()); }
    bool SupportDof() { return IsFilterSupport(GetDofFilter()); }
    bool IsFilterSupport(const Ref<Object>&) const { return ImageEffect::isSupported(); }

    // They answer whether the filter is on now.
    bool EnableFastBloom(bool enable) { return switchFilter(*GetFastBloomFilter(), UseFastBloom, enable); }
    bool EnableColorGrading(bool enable) { return switchFilter(*GetColorGradingFilter(), UseColorGrading, enable); }
    bool EnableDof(bool enable) { return switchFilter(*GetDofFilter(), UseDof, enable); }

    bool IsFastBloomEnabled() const {
        return UseFastBloom && m_FastBloomFilter && m_FastBloomFilter->IsFastBloomEnabled();
    }
    bool IsColorGradingEnabled() const {
        return UseColorGrading && m_ColorGradingFilter && m_ColorGradingFilter->IsColorGradingEnabled();
    }
    bool IsDofEnabled() const { return UseDof && m_DofFilter && m_DofFilter->IsDofEnabled(); }
    bool IsAllFilterDisable() const { return !IsFastBloomEnabled() && !IsColorGradingEnabled() && !IsDofEnabled(); }

    void onEnabled() override;
    void onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

    // What is wanted: these are switched on whenever the component is enabled.
    bool UseFastBloom = true, UseColorGrading = false, UseDof = true;

private:
    bool switchFilter(IBaseFilter& filter, bool& wanted, bool enable);

    Ref<FastBloomFilter> m_FastBloomFilter;
    Ref<ColorGradingFilter> m_ColorGradingFilter;
    Ref<DofFilter> m_DofFilter;
};

}  // namespace dorvo::Tolvane
