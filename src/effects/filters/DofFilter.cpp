/*
 * Draws depth of field: a reduced copy of the image is blurred, then the focus pass gets the sharp
 * image, the blurred one and the camera's depth. It needs both a camera and the material that
 * `EnableDof()` gets. The camera should be set first, since `EnableDof()` turns on its depth.
 */
#include "effects/filters/DofFilter.h"

#include "engine/drawing/Drawing.h"

namespace dorvo {
namespace Tolvane {

bool DofFilter::EnableDof(bool enable) {
    m_DofMaterial = switchedMaterial(enable, m_DofMaterial, "PostEffects/DOF");
    // Depth is turned on only if there is a material to use it, but turned off in either case.
    if (m_Camera && (m_DofMaterial || !enable)) m_Camera->offersDepth = enable;
    return IsDofEnabled();
}

void DofFilter::Filter(const Ref<RenderTexture>& src, const Ref<RenderTexture>& dest) {
    if (!m_DofMaterial || !m_Camera) return;
    // With settings that can't be used the image goes through unchanged.
    if (!divisors_.passes(DownSample >= 1 && Range != 0, "DofFilter: DownSample is below 1, or Range is 0"))
        return Drawing::copy(src, dest);

    // An optional, so that `blur()` can put another texture in its place. Read `blurred->texture`
    // anew after that call.
    std::optional<BorrowedTexture> blurred(std::in_place, "Dof colorLodRT", *src, DownSample);
    Drawing::copy(src, blurred->texture);
    blur(blurred);

    m_DofMaterial->set("_TLFar", m_Camera->farPlane);
    m_DofMaterial->set("_TLNear", m_Camera->nearPlane);
    m_DofMaterial->set("_Orthographic", m_Camera->orthographic ? 1.0f : 0.0f);
    m_DofMaterial->set("_CameraDepthTexture", m_Camera->depthTexture());
    m_DofMaterial->set("_Depth", Depth);
    m_DofMaterial->set("_Range", Range);
    m_DofMaterial->set("_Anim", Anim);
    m_DofMaterial->set("_MainTex", src);
    m_DofMaterial->set("_ColorLodRT", blurred->texture);
    Drawing::pass(src, dest, *m_DofMaterial, DofPass::focus);
}

void DofFilter::blur(std::optional<BorrowedTexture>& image) {
    // With a spread of 0.6 the sizes begin 1, 1.6, 2.2. `Iterations` may be larger than the array,
    // so the writes stop at its end.
    for (int i = 0; i < std::min(Iterations, DofPass::blurSizes); ++i) m_BlurSizeArray[i] = 1 + i * BlurSpread;
    m_DofMaterial->setNumbers("_BlurSizeArray", m_BlurSizeArray);
    for (int i = 0; i < Iterations; ++i) {
        BorrowedTexture across("Dof Blur Buffer0", *image->texture);
        Drawing::pass(image->texture, across.texture, *m_DofMaterial, DofPass::blur(i));
        // By now `across` has the picture, so the old texture can be let go before the new one is
        // made. With no iterations the reduced copy stays unblurred.
        image.emplace("Dof Blur Buffer1", *across.texture);
        Drawing::pass(across.texture, image->texture, *m_DofMaterial, DofPass::blur(i) + 1);
    }
}

void DofFilter::describe(ClassOf<DofFilter>& it) {
    it.extends<Object>();
    it.constructor<>();
    it.operation("InitCamera", &DofFilter::InitCamera);
    it.operation("GetCamera", &DofFilter::GetCamera);
    it.operation("EnableDof", &DofFilter::EnableDof);
    it.operation("IsDofEnabled", &DofFilter::IsDofEnabled);
    it.operation("EnableFilter", &DofFilter::EnableFilter);
    it.operation("Filter", &DofFilter::Filter);
    it.field("Iterations", &DofFilter::Iterations);
    it.field("BlurSpread", &DofFilter::BlurSpread);
    it.field("DownSample", &DofFilter::DownSample);
    it.field("Depth", &DofFilter::Depth);
    it.field("Range", &DofFilter::Range);
    it.field("Anim", &DofFilter::Anim);
    it.holds(&DofFilter::m_Camera, &DofFilter::m_DofMaterial);
}

}  // namespace Tolvane

DORVO_CLASS(Tolvane::DofFilter);

}  // namespace dorvo
