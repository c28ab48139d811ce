/*
 * Puts the target at its start, in world or local coordinates, and has the base build a tween of
 * the same sort.
 */
#include "effects/wrappers/DorvoAnimTweenMove.h"

namespace dorvo {

Ref<Tween> DorvoAnimTweenMove::InitAnimTween() {
    Transform& moved = target->transform();
    Vector3 start = fromPos();
    if (fromAnchor) {
        // With `cacheCompPos` (10, 20, 0) and `offsetX` 5 the start is (15, 20, 0). It is also
        // stored as `fromPos`, replacing what was set there.
        start = (cacheCompPos != Vector3(0) ? cacheCompPos : moved.localPosition()) + Vector3(offsetX, offsetY, 0);
        setFromPos(start);
    }
    if (worldSpace)
        moved.setPosition(start);
    else
        moved.setLocalPosition(start);
    return build(worldSpace ? TweenAnimation::Kind::move : TweenAnimation::Kind::localMove);
}

void DorvoAnimTweenMove::describe(ClassOf<DorvoAnimTweenMove>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.property("worldSpace", &DorvoAnimTweenMove::worldSpace);
    it.property("offsetX", &DorvoAnimTweenMove::offsetX);
    it.property("offsetY", &DorvoAnimTweenMove::offsetY);
    it.property("cacheCompPos", &DorvoAnimTweenMove::cacheCompPos);
}
DORVO_CLASS(DorvoAnimTweenMove);

}  // namespace dorvo
