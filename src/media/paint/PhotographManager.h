#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class Material;
class RenderTexture;
class Texture;
class Texture2D;

namespace Tolvane {
class ColorGradingFilter;
class DofFilter;
class FastBloomFilter;
class PostProcessingEffect;
}  // namespace Tolvane

/// All that the scripts' photo editor needs: backgrounds, a camera's filters, reading back and saving. It is also their
/// way to `PainterManager` and `MagicPhotoManager`; `describe` says under which names.
///
/// Its end stops neither of the two, and destroys no texture: that is left to the scripts.
class PhotographManager : public DorvoBehaviour {
public:
    static void describe(ClassOf<PhotographManager>& it);

    // Two backgrounds, each made once and drawn over until `DeinitializeCurBgRT`. None without a picture.
    /// In the size of the first picture.
    Ref<RenderTexture> InitializeCurBgRT(const Ref<Texture>& picture);
    /// In the size of the screen. The picture's coordinates are scaled by x and y, and moved by z and w.
    Ref<RenderTexture> InitializeCurBgRTFullSize(const Ref<Texture>& picture, Vector4 scaleOffset);
    void DeinitializeCurBgRT();
    /// The material that scales and moves. It is loaded when it is needed; false when it can't be.
    bool InitializeHideMaterial();
    void ReleaseHideMaterial() { materialHide = nullptr; }
    // Over the whole target. Nothing happens when one of them is none.
    void CopyTextureToTargetTexture(const Ref<Texture>& source, const Ref<RenderTexture>& target);
    void CopyTextureToTargetTextureFullSize(const Ref<Texture>& source, const Ref<RenderTexture>& target,
                                            Vector4 scaleOffset);

    /// Gives a camera its three filters, all off. Before that, everything that follows answers false.
    bool BindPostProcessEffect(const Ref<Camera>& camera);
    bool EnableFastBloom(bool enable);
    bool IsFastBloomEnabled() const;
    bool ChangeFastBloomParam(float luminanceThreshold, int downSample, float blurSpread, Color bloomTint,
                              float gaussMultiplier, float gaussMean, float gaussStdDev);
    bool EnableColorGrading(bool enable);
    bool IsColorGradingEnabled() const;
    bool ChangeColorGradingParam(Color shadows, Color highlights, float balance, float contrastRatio);
    bool EnableDof(bool enable);
    bool IsDofEnabled() const;
    bool ChangeDofParam(int iterations, float blurSpread, int downSample, float depth, float range, float anim);

    /// A new, readable texture with its pixels.
    Ref<Texture2D> GetFinalRenderTextureToTexture(const Ref<RenderTexture>& texture);
    /// A file that is there stays as it is. A write that fails leaves none.
    static void writePng(const std::string& path, const Ref<Texture2D>& texture);

    Ref<Tolvane::PostProcessingEffect> postEffectInstance;
    Ref<Tolvane::FastBloomFilter> fastBloomFilterObj;
    Ref<Tolvane::ColorGradingFilter> colorGradingFilterObj;
    Ref<Tolvane::DofFilter> dofFilterObj;

private:
    static void describePainter(ClassOf<PhotographManager>& it);
    static void describeMagicPhoto(ClassOf<PhotographManager>& it);
    bool hasBloom() const;
    bool hasGrading() const;
    bool hasDof() const;

    Ref<RenderTexture> curBgRT, curBgRTFull;
    Ref<Material> materialHide;
};

}  // namespace dorvo
