/*
 * Copies the shake settings to the animation and picks the kind of tween by `shakeType`. Unlike
 * the move or the scale, it doesn't put the target at `fromPos` first.
 */
#include "effects/wrappers/DorvoAnimTweenShake.h"

namespace dorvo {

Ref<Tween> DorvoAnimTweenShake::InitAnimTween() {
    animTween->vibrato = vibrato;
    animTween->randomness = randomness;
    animTween->fadeOut = fadeOut;
    // `shakeType` is a plain number that scripts can set: 2 gives `shakeRotation`, 1 gives
    // `punchScale`, and 0 or, say, 7 ends at `shakePosition`.
    if (shakeType == Rotation) return build(TweenAnimation::Kind::shakeRotation);
    return build(shakeType == Scale ? TweenAnimation::Kind::punchScale : TweenAnimation::Kind::shakePosition);
}

void DorvoAnimTweenShake::describe(ClassOf<DorvoAnimTweenShake>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.property("shakeType", &DorvoAnimTweenShake::shakeType);
    it.property("vibrato", &DorvoAnimTweenShake::vibrato);
    it.property("randomness", &DorvoAnimTweenShake::randomness);
    it.property("fadeOut", &DorvoAnimTweenShake::fadeOut);
    it.property("offsetX", &DorvoAnimTweenShake::offsetX);
    it.property("offsetY", &DorvoAnimTweenShake::offsetY);
    it.property("cacheCompPos", &DorvoAnimTweenShake::cacheCompPos);
}
DORVO_CLASS(DorvoAnimTweenShake);

}  // namespace dorvo
