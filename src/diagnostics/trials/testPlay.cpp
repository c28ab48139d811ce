#include "diagnostics/trials/testPlay.h"

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void testPlay::onStart() {
    if (time > 0) start(playLater(this));
}

Routine testPlay::playLater(Ref<testPlay> self) {
    Wait delay = seconds(self->time);
    co_await delay;
    if (self->animator) self->animator->playDefault();
    if (self->effectObj) self->effectObj->setActive(true);
}

void testPlay::describe(ClassOf<testPlay>& it) {
    it.extends<Component>();
    it.field("time", &testPlay::time);
    it.field("animator", &testPlay::animator);
    it.field("effectObj", &testPlay::effectObj);
}
DORVO_CLASS(testPlay);

}  // namespace dorvo
