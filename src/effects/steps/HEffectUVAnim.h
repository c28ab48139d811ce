#pragma once
#include "effects/steps/HEffectBase.h"
#include "effects/steps/OwnMaterial.h"

namespace dorvo {

/// Scrolls its renderer's texture. Without a material it destroys its object.
class HEffectUVAnim : public HEffectBase {
public:
    static void describe(ClassOf<HEffectUVAnim>& it);

    void onCopied(const Component& original) override;
    void onDestroyed() override { _material.destroy(); }

    Vector2 speed{0};  // textures a second

protected:
    void prepare() override;
    void _Run(float runTime, float frameTime) override;
    void undo() override { scrollTo(_originValue); }

private:
    void scrollTo(Vector2 offset);

    OwnMaterial _material;
    Vector2 _originValue{0};
};

}  // namespace dorvo
