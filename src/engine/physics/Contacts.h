#pragma once
#include "engine/object/Object.h"

namespace dorvo {

class Collider;
class Collision;

/// For a component beside a collider. While it runs it hears, once in each physics step, of every collider on another
/// object that overlaps its own; and once more when that is over, also when one of them was switched off or destroyed.
class ContactListener {
public:
    virtual ~ContactListener() = default;
    enum class Phase { enter, stay, exit };

    virtual void onCollision(Phase phase, const Ref<Collision>& collision) = 0;
    /// In its place when either is a trigger.
    virtual void onTrigger(Phase phase, const Ref<Collider>& other) = 0;
};

/// Finds what overlaps. Only colliders beside a listener cost anything, and nothing is pushed apart.
class Contacts {
public:
    Contacts() = delete;
    static void step();
};

}  // namespace dorvo
