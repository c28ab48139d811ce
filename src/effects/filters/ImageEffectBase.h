#pragma once
#include "engine/drawing/CameraHooks.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Base of the image effects that scripts put beside a camera one by one: `DepthOfField`, `Bloom`, `Antialiasing`. Each
/// works for as long as it is enabled, and disables itself where it can't.
class ImageEffectBase : public Component, public ImageEffect {
public:
    static void describe(ClassOf<ImageEffectBase>& it);

    void onEnabled() final;
    void onDisabled() final { switchTo(false); }
    void onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) final;

protected:
    /// Takes what it draws with, or lets go of that.
    virtual void switchTo(bool on) = 0;
    virtual bool isOn() const = 0;
    virtual void draw(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) = 0;
};

}  // namespace dorvo
