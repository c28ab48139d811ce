/*
 * Gives a child of a dial the opposite of the dial's turn, once the frame's updates are done. The
 * dial is looked up at the start, on the direct parent only; without one nothing happens.
 */
#include "ui/widgets/controls/DorvoRotationCircleCell.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "ui/widgets/controls/DorvoRotationCircle.h"

namespace dorvo {

void DorvoRotationCircleCell::onStart() {
    if (Ref<Transform> parent = transform().parent())
        circle_ = Ref<DorvoRotationCircle>(parent->sceneObject().get<DorvoRotationCircle>());
}

void DorvoRotationCircleCell::onLateUpdate() {
    if (!circle_) return;
    // A dial at 30 degrees around z gives -30 here; x and y are taken over unchanged.
    const Quaternion upright = fromEulerAngles(circle_->transform().localEulerAngles() * Vector3(1, 1, -1));
    if (upright != transform().localRotation()) transform().setLocalRotation(upright);
}

void DorvoRotationCircleCell::describe(ClassOf<DorvoRotationCircleCell>& it) {
    it.extends<Component>();
    it.property("circle", &DorvoRotationCircleCell::circle_);
}
DORVO_CLASS(DorvoRotationCircleCell);

}  // namespace dorvo
