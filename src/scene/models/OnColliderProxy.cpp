/*
 * Passes physics contacts on as events of this component, with the collision or the other collider
 * as the data. It keeps no state: the phase alone picks the event's name.
 */
#include "scene/models/OnColliderProxy.h"

#include "core/DorvoEventEnum.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "scene/OwnEvent.h"

namespace dorvo {

void OnColliderProxy::onCollision(Phase phase, const Ref<Collision>& collision) {
    // The phase is the index, so the names must stand in the order of Phase's values.
    constexpr const char* names[] = {DorvoEventEnum::OnCollisionEnter, DorvoEventEnum::OnCollisionStay,
                                     DorvoEventEnum::OnCollisionExit};
    sendOwnEvent(*this, names[static_cast<int>(phase)], collision);
}

void OnColliderProxy::onTrigger(Phase phase, const Ref<Collider>& other) {
    // The same order as above holds here, for contacts with triggers.
    constexpr const char* names[] = {DorvoEventEnum::OnTriggerEnter, DorvoEventEnum::OnTriggerStay,
                                     DorvoEventEnum::OnTriggerExit};
    sendOwnEvent(*this, names[static_cast<int>(phase)], other);
}

void OnColliderProxy::describe(ClassOf<OnColliderProxy>& it) { it.extends<DorvoBehaviour>(); }
DORVO_CLASS(OnColliderProxy);

}  // namespace dorvo
