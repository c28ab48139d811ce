/*
 * Starts a routine that waits and then destroys the scene object.
 */
#include "resources/holders/LaterDisposeComp.h"

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace {

// Both parameters are taken by value, because the routine goes on after `onStart` has returned.
Routine destroyAfter(Ref<SceneObject> object, float time) {
    Wait wait = seconds(time);
    co_await wait;
    if (object) object->destroy();
}

}  // namespace

void LaterDisposeComp::onStart() {
    if (time > 0) start(destroyAfter(&sceneObject(), time));
}

void LaterDisposeComp::describe(ClassOf<LaterDisposeComp>& it) {
    it.extends<Component>();
    it.field("time", &LaterDisposeComp::time);
}
DORVO_CLASS(LaterDisposeComp);

}  // namespace dorvo
