/*
 * Chains up to three filters over a camera's image. The getters make the filters, the Use flags
 * say which are wanted, and each filter knows whether it is really on; a filter takes part only
 * when both agree. In each frame the active ones are collected in order, and every one but the
 * last draws into a borrowed texture that the next one reads.
 */
#include "effects/filters/PostProcessingEffect.h"

#include <optional>

#include "engine/drawing/Drawing.h"

namespace dorvo {
namespace Tolvane {
namespace {

// Tries again for a camera on each call while the filter has none, so a filter made before its
// camera gets it later. Once it has one, that camera stays.
template <class Filter>
const Ref<Filter>& withCamera(Ref<Filter>& filter, const SceneObject& object) {
    if (!filter) filter = create<Filter>();
    if (!filter->GetCamera()) filter->InitCamera(Ref<Camera>(object.get<Camera>()));
    return filter;
}

}  // namespace

const Ref<FastBloomFilter>& PostProcessingEffect::GetFastBloomFilter() {
    return withCamera(m_FastBloomFilter, sceneObject());
}
const Ref<DofFilter>& PostProcessingEffect::GetDofFilter() { return withCamera(m_DofFilter, sceneObject()); }

const Ref<ColorGradingFilter>& PostProcessingEffect::GetColorGradingFilter() {
    if (!m_ColorGradingFilter) m_ColorGradingFilter = create<ColorGradingFilter>();
    return m_ColorGradingFilter;
}

// Stores the filter's answer, not the request: a filter that couldn't be switched on is no longer
// wanted either. Switching the last one off leaves the component enabled until the next image,
// where onRenderImage disables it.
bool PostProcessingEffect::switchFilter(IBaseFilter& filter, bool& wanted, bool enable) {
    wanted = filter.EnableFilter(enable);
    if (wanted) setEnabled(true);
    return wanted;
}

void PostProcessingEffect::onEnabled() {
    if (!ImageEffect::isSupported()) return setEnabled(false);
    // The support check comes first because its getter makes the filter, so the member is set by
    // the time it is used on the right.
    if (SupportFastBloom() && UseFastBloom) m_FastBloomFilter->EnableFilter(true);
    if (SupportColorGrading() && UseColorGrading) m_ColorGradingFilter->EnableFilter(true);
    if (SupportDof() && UseDof) m_DofFilter->EnableFilter(true);
    if (IsAllFilterDisable()) setEnabled(false);
}

void PostProcessingEffect::onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
    if (IsAllFilterDisable()) {
        // The destination still has to be filled in this last frame before the component goes to
        // sleep.
        Drawing::copy(source, destination);
        return setEnabled(false);
    }
    // Asked for anew, since the camera may have come after this component.
    std::vector<IBaseFilter*> filters;
    if (IsFastBloomEnabled()) filters.push_back(GetFastBloomFilter().get());
    if (IsColorGradingEnabled()) filters.push_back(GetColorGradingFilter().get());
    if (IsDofEnabled()) filters.push_back(GetDofFilter().get());

    constexpr const char* names[] = {"PostProcess TmpRT0", "PostProcess TmpRT1"};
    // Two are enough, as three filters have two gaps between them. They live outside the loop so
    // that each texture stays borrowed until the last filter has read it.
    std::optional<BorrowedTexture> between[std::size(names)];
    Ref<RenderTexture> image = source;
    // With three filters this runs for 0 and 1: source to the first texture, then first to second.
    // With one filter it doesn't run, and the source goes straight to the destination.
    for (std::size_t i = 0; i + 1 < filters.size(); ++i) {
        const Ref<RenderTexture>& next = between[i].emplace(names[i], *source).texture;
        filters[i]->Filter(image, next);
        image = next;
    }
    // There is a last one, since the check at the top used the same three conditions as the list.
    filters.back()->Filter(image, destination);
}

void PostProcessingEffect::describe(ClassOf<PostProcessingEffect>& it) {
    using Self = PostProcessingEffect;
    it.extends<Component>();
    it.field("UseFastBloom", &Self::UseFastBloom);
    it.field("UseColorGrading", &Self::UseColorGrading);
    it.field("UseDof", &Self::UseDof);
    it.operation("GetFastBloomFilter", &Self::GetFastBloomFilter);
    it.operation("GetColorGradingFilter", &Self::GetColorGradingFilter);
    it.operation("GetDofFilter", &Self::GetDofFilter);
    it.operation("SupportFastBloom", &Self::SupportFastBloom);
    it.operation("SupportColorGrading", &Self::SupportColorGrading);
    it.operation("SupportDof", &Self::SupportDof);
    it.operation("IsFilterSupport", &Self::IsFilterSupport);
    it.operation("EnableFastBloom", &Self::EnableFastBloom);
    it.operation("EnableColorGrading", &Self::EnableColorGrading);
    it.operation("EnableDof", &Self::EnableDof);
    it.operation("IsFastBloomEnabled", &Self::IsFastBloomEnabled);
    it.operation("IsColorGradingEnabled", &Self::IsColorGradingEnabled);
    it.operation("IsDofEnabled", &Self::IsDofEnabled);
    it.operation("IsAllFilterDisable", &Self::IsAllFilterDisable);
    it.holds(&Self::m_FastBloomFilter, &Self::m_ColorGradingFilter, &Self::m_DofFilter);
}

}  // namespace Tolvane

DORVO_CLASS(Tolvane::PostProcessingEffect);

}  // namespace dorvo
