/*
 * Reads and writes the camera's field of view directly, for its base to lead from one angle to
 * another.
 */
#include "effects/tweeners/TweenFOV.h"

#include "engine/drawing/Camera.h"

namespace dorvo {

Ref<TweenFOV> TweenFOV::Begin(const Ref<SceneObject>& object, float duration, float degrees) {
    return leadTo(UITweener::Begin<TweenFOV>(object, duration), degrees);
}

float TweenFOV::value() { return holder<Camera>().fieldOfView; }
// Sets no limits of its own. The camera is asked for at each call, as no reference is kept here.
void TweenFOV::setValue(float degrees) { holder<Camera>().fieldOfView = degrees; }

void TweenFOV::describe(ClassOf<TweenFOV>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenFOV::from);
    it.field("to", &TweenFOV::to);
    it.property("value", &TweenFOV::value, &TweenFOV::setValue);
    it.property("fov", &TweenFOV::value, &TweenFOV::setValue);
}
DORVO_CLASS(TweenFOV);

}  // namespace dorvo
