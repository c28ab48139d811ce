/*
 * Adds a glow to a camera's image: the bright parts are drawn into a smaller texture, blurred
 * there and put over the original. The components share one material, so whatever a draw needs
 * from it has to be set within that draw.
 */
#include "effects/filters/DorvoPostProcessComp.h"

#include "engine/drawing/Drawing.h"
#include "engine/drawing/shaders/FilterShaders.h"
#include "resources/ShaderManager.h"

namespace dorvo {

const Ref<Material>& DorvoPostProcessComp::s_ppMaterial() {
    static Ref<Material> material;
    // Null means "not made yet", so a call after the `atEnd()` callback has run makes a new
    // material.
    if (!material) {
        material = create<Material>(ShaderManager::Find("dorvo/DorvoPostProcessShader"));
        atEnd([] { material = nullptr; });
    }
    return material;
}

void DorvoPostProcessComp::onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
    // The divisor is checked only while bloom is on. Either way out copies the image, so the
    // destination is still filled.
    if (!bEnableBloom || !divisors_.passes(downsampleSize >= 1, "DorvoPostProcessComp: downsampleSize is below 1"))
        return Drawing::copy(source, destination);

    Material& material = *s_ppMaterial();
    BorrowedTexture bloom("Bloom", *source, downsampleSize);
    Drawing::pass(source, bloom.texture, material, SimpleBloomPass::bright);
    // Each round goes to `across` and back, so the result is in `bloom` whatever the count; with 0
    // the bright parts glow unblurred.
    for (int i = 0; i < blurIterations; ++i) {
        BorrowedTexture across("Bloom Blur", *bloom.texture);
        Drawing::pass(bloom.texture, across.texture, material, SimpleBloomPass::blur);
        Drawing::pass(across.texture, bloom.texture, material, SimpleBloomPass::blur + 1);
    }
    material.set("_Bloom", bloom.texture);
    Drawing::pass(source, destination, material, SimpleBloomPass::glow);
}

void DorvoPostProcessComp::describe(ClassOf<DorvoPostProcessComp>& it) {
    it.extends<Component>();
    it.staticProperty("s_ppMaterial", &DorvoPostProcessComp::s_ppMaterial);
    it.field("bEnableBloom", &DorvoPostProcessComp::bEnableBloom);
    it.field("blurIterations", &DorvoPostProcessComp::blurIterations);
    it.field("downsampleSize", &DorvoPostProcessComp::downsampleSize);
}
DORVO_CLASS(DorvoPostProcessComp);

}  // namespace dorvo
