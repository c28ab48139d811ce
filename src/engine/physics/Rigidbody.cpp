/*
 * Publishes the body's values by name, three as plain fields and the velocity as a property, and
 * computes nothing.
 */
#include "engine/physics/Rigidbody.h"

namespace dorvo {

void Rigidbody::describe(ClassOf<Rigidbody>& it) {
    it.extends<Component>();
    it.field("mass", &Rigidbody::mass);
    it.field("useGravity", &Rigidbody::useGravity);
    it.field("isKinematic", &Rigidbody::isKinematic);
    it.property("velocity", &Rigidbody::velocity);
}
DORVO_CLASS(Rigidbody);

}  // namespace dorvo
