/*
 * Blends an object's position, scale and rotation towards another transform, from a given one or
 * from where the object stood. Both ends are read anew in each step, so the path bends after a
 * target that moves.
 */
#include "effects/tweeners/TweenTransform.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/gtc/quaternion.hpp>

namespace dorvo {

Ref<TweenTransform> TweenTransform::Begin(const Ref<SceneObject>& object, float duration, const Ref<Transform>& from,
                                          const Ref<Transform>& to) {
    Ref<TweenTransform> tweener = UITweener::Begin<TweenTransform>(object, duration);
    if (!tweener) return nullptr;
    tweener->from = from;
    tweener->to = to;
    // Must come after both ends are set: without a duration it samples at once, and OnUpdate does
    // nothing while there is no target.
    tweener->jumpIfInstant();
    return tweener;
}

void TweenTransform::OnUpdate(float factor, bool isFinished) {
    if (!to) return;
    Transform& own = transform();
    // Taken before the object is first moved; a start read from the moving object itself would
    // shift with every step.
    if (!first_) first_.emplace(own);
    Placement start = from ? Placement(*from) : *first_, end(*to);
    own.setPosition(glm::mix(start.position, end.position, factor));
    own.setLocalScale(glm::mix(start.scale, end.scale, factor));
    // Position and scale may overshoot with a curve, but the rotation stops at its ends.
    own.setRotation(glm::slerp(start.rotation, end.rotation, std::clamp(factor, 0.0f, 1.0f)));
    if (parentWhenFinished && isFinished) own.setParent(to, true);
}

void TweenTransform::describe(ClassOf<TweenTransform>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenTransform::from);
    it.field("to", &TweenTransform::to);
    it.field("parentWhenFinished", &TweenTransform::parentWhenFinished);
}
DORVO_CLASS(TweenTransform);

}  // namespace dorvo
