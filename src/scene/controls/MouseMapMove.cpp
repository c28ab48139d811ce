/*
 * Drags a rig along x by the pointer's way since the last step that was accepted. At the default
 * speed 100 pixels move it 1 unit.
 */
#include "scene/controls/MouseMapMove.h"

#include "engine/input/Input.h"
#include "ui/DorvoInputManager.h"

namespace dorvo {

void MouseMapMove::setTarget(Vector3 minPosition, Vector3 maxPosition, const Ref<SceneObject>& rig) {
    minPos = minPosition;
    maxPos = maxPosition;
    cams = rig;
}

void MouseMapMove::update() {
    float pointer = Input::mousePosition().x;
    // A new press starts from here, so the rig doesn't jump by the way between two drags.
    if (DorvoInputManager::GetLeftMouseDown()) followedTo_ = pointer;
    if (!DorvoInputManager::GetLeftMouseDowning() || !cams) return;
    Vector3 position = cams->transform().position();
    position.x += (pointer - followedTo_) * speed;
    // A refused step leaves `followedTo_` alone, so the rig moves again only once the pointer is
    // back in range. The bounds themselves are refused too.
    if (position.x <= std::min(minPos.x, maxPos.x) || position.x >= std::max(minPos.x, maxPos.x)) return;
    cams->transform().setPosition(position);
    followedTo_ = pointer;
}

void MouseMapMove::describe(ClassOf<MouseMapMove>& it) {
    it.extends<DorvoBehaviour>();
    it.field("minPos", &MouseMapMove::minPos);
    it.field("maxPos", &MouseMapMove::maxPos);
    it.field("cams", &MouseMapMove::cams);
}
DORVO_CLASS(MouseMapMove);

}  // namespace dorvo
