/*
 * Turns an object from one local rotation to another. Both ends are kept as Euler angles, and each
 * update makes a quaternion of them, either after mixing the angles or before.
 */
#include "effects/tweeners/TweenRotation.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/gtc/quaternion.hpp>

namespace dorvo {

Ref<TweenRotation> TweenRotation::Begin(const Ref<SceneObject>& object, float duration, Quaternion rotation,
                                        bool usequaternionLerp) {
    Ref<TweenRotation> tweener = UITweener::Begin<TweenRotation>(object, duration);
    if (!tweener) return nullptr;
    tweener->SetStartToCurrentValue();
    tweener->to = toEulerAngles(rotation);
    // Must be set before the tween runs, as it decides which way round the object goes.
    tweener->quaternionLerp = usequaternionLerp;
    tweener->jumpIfInstant();
    return tweener;
}

void TweenRotation::OnUpdate(float factor, bool) {
    // Neither way of turning goes past its ends.
    factor = std::clamp(factor, 0.0f, 1.0f);
    // Halfway from 0 to 350 degrees about one axis, the slerp stands at 355 and the mixed angles
    // at 175.
    if (quaternionLerp)
        setValue(glm::slerp(fromEulerAngles(from), fromEulerAngles(to), factor));
    else
        setValue(fromEulerAngles(glm::mix(from, to, factor)));
}

void TweenRotation::describe(ClassOf<TweenRotation>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenRotation::from);
    it.field("to", &TweenRotation::to);
    it.field("quaternionLerp", &TweenRotation::quaternionLerp);
    it.property("value", &TweenRotation::value, &TweenRotation::setValue);
    it.property("rotation", &TweenRotation::value, &TweenRotation::setValue);
}
DORVO_CLASS(TweenRotation);

}  // namespace dorvo
