/*
 * Hands its camera and the switch to a FastBloomFilter.
 */
#include "effects/filters/Bloom.h"

#include "engine/scene/SceneObject.h"

namespace dorvo {

void Bloom::switchTo(bool on) {
    // Comes first, because the filter builds no kernels without a camera.
    if (on) filter_->InitCamera(sceneObject().get<Camera>());
    filter_->EnableFastBloom(on);
}

void Bloom::describe(ClassOf<Bloom>& it) {
    it.extends<ImageEffectBase>();
    it.readOnly("filter", &Bloom::filter_);
}
DORVO_CLASS(Bloom);

}  // namespace dorvo
