/*
 * Ties what an effect draws with to its component being enabled, and passes the image through
 * unchanged while the effect is off.
 */
#include "effects/filters/ImageEffectBase.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Drawing.h"

namespace dorvo {

void ImageEffectBase::onEnabled() {
    if (isSupported()) switchTo(true);
    // Covers both an unsupported platform and a switchTo that didn't succeed, so isOn is asked
    // afterwards.
    if (!isOn()) setEnabled(false);
}

/// A script may have switched its filter off behind its back.
void ImageEffectBase::onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
    if (isOn())
        draw(source, destination);
    else
        Drawing::copy(source, destination);
}

void ImageEffectBase::describe(ClassOf<ImageEffectBase>& it) {
    it.extends<Component>();
    it.needs<Camera>();
    it.staticProperty("isSupported", &ImageEffect::isSupported);
}
DORVO_CLASS(ImageEffectBase);

}  // namespace dorvo
