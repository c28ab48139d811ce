#pragma once
#include "engine/object/Math.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Keeps what templates and scripts say about a body. Nothing is simulated: no force moves its object, and colliders
/// meet with or without one.
class Rigidbody : public Component {
public:
    static void describe(ClassOf<Rigidbody>& it);

    float mass = 1;
    bool useGravity = true, isKinematic = false;
    Vector3 velocity{0};
};

}  // namespace dorvo
