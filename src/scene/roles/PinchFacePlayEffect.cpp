/*
 * Hands a mask and a channel vector to the face's material and counts down the time they stay.
 * PlayEffect and onUpdate need a material, so initMaterial or a set MergerMat comes first.
 */
#include "scene/roles/PinchFacePlayEffect.h"

#include "engine/drawing/Texture2D.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/time/Clock.h"

namespace dorvo {

void PinchFacePlayEffect::initMaterial() {
    const Renderer* renderer = sceneObject().get<Renderer>();
    // Without a renderer or material the earlier MergerMat stays.
    if (renderer && renderer->sharedMaterial()) MergerMat = renderer->sharedMaterial();
}

void PinchFacePlayEffect::PlayEffect(Vector4 channels) {
    if (MergerMat) show(Mask1Tex2D, channels);
}

void PinchFacePlayEffect::show(const Ref<Texture2D>& mask, Vector4 channels) {
    maskChannel_ = channels;
    MergerMat->set("_MaskDiyTex", mask);
    MergerMat->set("_MaskChannel", channels);
}

void PinchFacePlayEffect::onUpdate() {
    if (PlayTime <= 0 || !MergerMat) return;
    // The fourth channel carries the seconds left to the shader. The clamp makes the end exact:
    // with 0.01 left and a frame of 0.016 seconds the time becomes 0, and the mask is removed
    // below.
    maskChannel_.w = PlayTime = std::max(PlayTime - static_cast<float>(Clock::delta()), 0.0f);
    if (PlayTime > 0)
        MergerMat->set("_MaskChannel", maskChannel_);
    else
        show(nullptr, Vector4(0));
}

void PinchFacePlayEffect::describe(ClassOf<PinchFacePlayEffect>& it) {
    it.extends<Component>();
    it.operation("initMaterial", &PinchFacePlayEffect::initMaterial);
    it.operation("setTexture", &PinchFacePlayEffect::setTexture);
    it.operation("PlayEffect", &PinchFacePlayEffect::PlayEffect);
    it.field("MergerMat", &PinchFacePlayEffect::MergerMat);
    it.field("Mask1Tex2D", &PinchFacePlayEffect::Mask1Tex2D);
    it.field("PlayTime", &PinchFacePlayEffect::PlayTime);
}
DORVO_CLASS(PinchFacePlayEffect);

}  // namespace dorvo
