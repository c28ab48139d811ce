#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/physics/Contacts.h"

namespace dorvo {

/// Sends what touches its object's colliders as its own events: "OnCollisionEnter", "…Stay" and "…Exit" with the
/// collision as their data, "OnTriggerEnter", "…Stay" and "…Exit" with the other collider.
class OnColliderProxy : public DorvoBehaviour, public ContactListener {
public:
    static void describe(ClassOf<OnColliderProxy>& it);

    void onCollision(Phase phase, const Ref<Collision>& collision) override;
    void onTrigger(Phase phase, const Ref<Collider>& other) override;
};

}  // namespace dorvo
