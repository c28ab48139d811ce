/*
 * Moves an object in local or world space. One flag chooses the space for both reading and
 * writing, so `from` and `to` are meant in the space that is set while the tween runs.
 */
#include "effects/tweeners/TweenPosition.h"

namespace dorvo {

Ref<TweenPosition> TweenPosition::Begin(const Ref<SceneObject>& object, float duration, Vector3 position,
                                        std::optional<bool> worldSpace) {
    Ref<TweenPosition> tweener = UITweener::Begin<TweenPosition>(object, duration);
    // Set before leadTo, so that the value is read in the space in which the target is given.
    if (tweener && worldSpace) tweener->worldSpace = *worldSpace;
    return leadTo(tweener, position);
}

void TweenPosition::setValue(Vector3 position) {
    // Under an unturned, unscaled parent at x 10, writing x 11 here gives a local x of 1.
    if (worldSpace)
        holder<Transform>().setPosition(position);
    else
        holder<Transform>().setLocalPosition(position);
}

/// As its base has it, but without a second virtual call.
void TweenPosition::OnUpdate(float factor, bool) { setValue(weighted(factor)); }

void TweenPosition::describe(ClassOf<TweenPosition>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenPosition::from);
    it.field("to", &TweenPosition::to);
    it.field("worldSpace", &TweenPosition::worldSpace);
    it.property("value", &TweenPosition::value, &TweenPosition::setValue);
    // Another name for the same getter and setter.
    it.property("position", &TweenPosition::value, &TweenPosition::setValue);
}
DORVO_CLASS(TweenPosition);

}  // namespace dorvo
