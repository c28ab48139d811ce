#pragma once
#include "effects/steps/OwnMaterial.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Tells the effect shader how fast to scroll its textures, and the time.
class HEffectUVAnimWithShader : public Component {
public:
    static void describe(ClassOf<HEffectUVAnimWithShader>& it);

    void onStart() override;
    void onUpdate() override;
    void onCopied(const Component& original) override {
        _material.followCopy(static_cast<const HEffectUVAnimWithShader&>(original)._material, sceneObject());
    }
    void onDestroyed() override { _material.destroy(); }

    std::int32_t FunctionID = 0;  // for shaders that have several ways to draw; the built-in ones have one
    Vector2 mainTexScroll{0}, mainTex2Scroll{0};  // of "_MainTex" and "_MainTex2"; zero leaves the material's own

private:
    void setScroll(const std::string& name, Vector2 speed);

    OwnMaterial _material;
};

}  // namespace dorvo
