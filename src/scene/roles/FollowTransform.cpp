/*
 * Copies the position and rotation of a target to its own object in the late update, and does
 * nothing without a target.
 */
#include "scene/roles/FollowTransform.h"

namespace dorvo {

void FollowTransform::onLateUpdate() {
    if (!target) return;
    transform().setPosition(target->position());
    transform().setRotation(target->rotation());
}

void FollowTransform::describe(ClassOf<FollowTransform>& it) {
    it.extends<Component>();
    it.field("target", &FollowTransform::target);
}
DORVO_CLASS(FollowTransform);

}  // namespace dorvo
