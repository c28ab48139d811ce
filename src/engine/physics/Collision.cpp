/*
 * Lists the members under which the two contact records can be read by name. Contacts and
 * CharacterController fill the records in, so their fields are described as read-only.
 */
#include "engine/physics/Collision.h"

#include "engine/physics/CharacterController.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void Collision::describe(ClassOf<Collision>& it) {
    it.extends<Object>();
    it.readOnly("collider", &Collision::collider);
    it.readOnly("point", &Collision::point);
    it.readOnly("normal", &Collision::normal);
    // Looked up from the collider at each reading and not stored, so it follows the collider's
    // owner. Without a collider it is null, like the transform below.
    it.property("sceneObject", [](Collision& self) { return self.collider ? self.collider->owner() : nullptr; });
    it.property("transform",
                [](Collision& self) { return Ref<Transform>(self.collider ? &self.collider->transform() : nullptr); });
}

void ControllerColliderHit::describe(ClassOf<ControllerColliderHit>& it) {
    it.extends<Collision>();
    it.readOnly("controller", &ControllerColliderHit::controller);
    it.readOnly("moveDirection", &ControllerColliderHit::moveDirection);
    it.readOnly("moveLength", &ControllerColliderHit::moveLength);
}
DORVO_CLASS(Collision);
DORVO_CLASS(ControllerColliderHit);

}  // namespace dorvo
