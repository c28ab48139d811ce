#include "effects/filters/DofFilter.h"

#include "engine/drawing/Drawing.h"
#include "engine/drawing/FilterShaders.h"

namespace dorvo {
namespace Tolvane {

bool DofFilter::EnableDof(bool enable) {
    material_ = switchedMaterial(enable, material_, "PostEffects/DOF");
    if (camera_ && (material_ || !enable)) camera_->offersDepth = enable;
    return IsDofEnabled();
}

void DofFilter::Filter(const Ref<RenderTexture>& src, const Ref<RenderTexture>& dest) {
    if (!material_ || !camera_) return;
    if (!divisors_.passes(DownSample >= 1 && Range != 0, "DofFilter: DownSample is below 1, or Range is 0"))
        return Drawing::copy(src, dest);

    BorrowedTexture blurred("Dof colorLodRT", *src, DownSample);
    Drawing::copy(src, blurred.texture);
    blur(blurred.texture);

    material_->set("_TLFar", camera_->farPlane);
    material_->set("_TLNear", camera_->nearPlane);
    material_->set("_Orthographic", camera_->orthographic ? 1.0f : 0.0f);
    material_->set("_CameraDepthTexture", camera_->depthTexture());
    material_->set("_Depth", Depth);
    material_->set("_Range", Range);
    material_->set("_Anim", Anim);
    material_->set("_MainTex", src);
    material_->set("_ColorLodRT", blurred.texture);
    Drawing::pass(src, dest, *material_, DofPass::focus);
}

void DofFilter::blur(const Ref<RenderTexture>& image) {
    std::vector<float> sizes(DofPass::blurSizes);
    for (int i = 0; i < std::min(Iterations, DofPass::blurSizes); ++i) sizes[i] = 1 + i * BlurSpread;
    material_->setNumbers("_BlurSizeArray", std::move(sizes));
    for (int i = 0; i < Iterations; ++i) {
        BorrowedTexture across("Dof Blur Buffer0", *image);
        Drawing::pass(image, across.texture, *material_, DofPass::blur(i));
        Drawing::pass(across.texture, image, *material_, DofPass::blur(i) + 1);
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
    it.holds(&DofFilter::camera_, &DofFilter::material_);
}

}  // namespace Tolvane

DORVO_CLASS(Tolvane::DofFilter);

}  // namespace dorvo
