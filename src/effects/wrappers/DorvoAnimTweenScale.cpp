/*
 * Sets the target's local scale to `fromPos` before the base builds the tween, so that a run
 * begins there whatever scale an earlier one has left behind.
 */
#include "effects/wrappers/DorvoAnimTweenScale.h"

namespace dorvo {

Ref<Tween> DorvoAnimTweenScale::InitAnimTween() {
    target->transform().setLocalScale(fromPos());
    return build(TweenAnimation::Kind::scale);
}

void DorvoAnimTweenScale::describe(ClassOf<DorvoAnimTweenScale>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.property("offsetX", &DorvoAnimTweenScale::offsetX);
    it.property("offsetY", &DorvoAnimTweenScale::offsetY);
    it.property("cacheCompPos", &DorvoAnimTweenScale::cacheCompPos);
    it.property("worldSpace", &DorvoAnimTweenScale::worldSpace);
}
DORVO_CLASS(DorvoAnimTweenScale);

}  // namespace dorvo
