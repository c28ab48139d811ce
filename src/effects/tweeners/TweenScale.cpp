/*
 * Leads an object's scale within its parent from one vector to another; the axes may differ.
 */
#include "effects/tweeners/TweenScale.h"

namespace dorvo {

Ref<TweenScale> TweenScale::Begin(const Ref<SceneObject>& object, float duration, Vector3 scale) {
    return leadTo(UITweener::Begin<TweenScale>(object, duration), scale);
}

Vector3 TweenScale::value() { return transform().localScale(); }
// Writes all three axes, so a change made elsewhere to one of them lasts only until the next
// update.
void TweenScale::setValue(Vector3 scale) { holder<Transform>().setLocalScale(scale); }

/// As its base has it, but without a second virtual call.
void TweenScale::OnUpdate(float factor, bool) { setValue(weighted(factor)); }

void TweenScale::describe(ClassOf<TweenScale>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenScale::from);
    it.field("to", &TweenScale::to);
    it.property("value", &TweenScale::value, &TweenScale::setValue);
    // Another name for `value`, with the same getter and setter.
    it.property("scale", &TweenScale::value, &TweenScale::setValue);
}
DORVO_CLASS(TweenScale);

}  // namespace dorvo
