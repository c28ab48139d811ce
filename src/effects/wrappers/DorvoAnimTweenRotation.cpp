/*
 * Turns the target to its starting angles and has the base build a local rotation from them.
 */
#include "effects/wrappers/DorvoAnimTweenRotation.h"

namespace dorvo {

Ref<Tween> DorvoAnimTweenRotation::InitAnimTween() {
    target->transform().setLocalEulerAngles(fromPos());
    // Angles read back from a rotation needn't be those that were set, as 450 degrees looks the
    // same as 90, so the tween gets the numbers themselves.
    animTween->startAngles = fromPos();
    animTween->rotateMode = optionalRotationMode;
    return build(TweenAnimation::Kind::localRotate);
}

void DorvoAnimTweenRotation::describe(ClassOf<DorvoAnimTweenRotation>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.property("optionalRotationMode", &DorvoAnimTweenRotation::optionalRotationMode);
    it.property("cacheCompPos", &DorvoAnimTweenRotation::cacheCompPos);
    it.property("worldSpace", &DorvoAnimTweenRotation::worldSpace);
}
DORVO_CLASS(DorvoAnimTweenRotation);

}  // namespace dorvo
