#include "scene/ARctrl.h"

#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundListener.h"

namespace dorvo {

void ARctrl::onStart() {
    state = ARState::Default;
    // Its camera brings a listener, and the game has one already.
    for (const Ref<SoundListener>& listener : sceneObject().getBelow<SoundListener>(true)) listener->setEnabled(false);
}

void ARctrl::describe(ClassOf<ARctrl>& it) {
    it.extends<Component>();
    it.operation("FindSuc", &ARctrl::FindSuc);
}
DORVO_CLASS(ARctrl);

}  // namespace dorvo
