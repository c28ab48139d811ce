/*
 * Scrolls the main texture by time. Preparing takes the renderer's own material and notes its
 * offset, runs replace that offset, and undoing puts the noted one back.
 */
#include "effects/steps/HEffectUVAnim.h"

#include <glm/common.hpp>

#include "engine/scene/SceneObject.h"

namespace dorvo {

void HEffectUVAnim::prepare() {
    _material = OwnMaterial(sceneObject());
    if (_material) _originValue = _material.offset();
}

void HEffectUVAnim::onCopied(const Component& original) {
    const auto& from = static_cast<const HEffectUVAnim&>(original);
    _material.followCopy(from._material, sceneObject());
    // The copied texture may stand in mid-scroll, so the offset from before the original's run is
    // put back.
    if (_material && from._hasRun && isEnabled()) _material.setOffset(from._originValue);
}

// Keeps only the fraction, with its sign: 1.5 textures become 0.5, and -1.5 become -0.5.
void HEffectUVAnim::_Run(float runTime, float) { scrollTo(speed * runTime - glm::trunc(speed * runTime)); }

void HEffectUVAnim::scrollTo(Vector2 offset) {
    if (_material)
        _material.setOffset(offset);
    else
        sceneObject().destroy();
}

void HEffectUVAnim::describe(ClassOf<HEffectUVAnim>& it) {
    it.extends<HEffectBase>();
    it.field("speed", &HEffectUVAnim::speed);
    it.holds(&HEffectUVAnim::_material);
}
DORVO_CLASS(HEffectUVAnim);

}  // namespace dorvo
