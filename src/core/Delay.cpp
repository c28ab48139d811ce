/*
 * Switches its scene object off at creation and back on through a callLater callback; delayTime is
 * read once, in onCreated.
 */
#include "core/Delay.h"

#include "engine/scene/SceneObject.h"

namespace dorvo {

void Delay::onCreated() {
    sceneObject().setActive(false);
    callLater(Callback<void()>(this, &Delay::DelayFunc), delayTime);
}

void Delay::DelayFunc() { sceneObject().setActive(true); }

void Delay::describe(ClassOf<Delay>& it) {
    it.extends<Component>();
    it.field("delayTime", &Delay::delayTime);
}
DORVO_CLASS(Delay);

}  // namespace dorvo
