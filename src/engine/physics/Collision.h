#pragma once
#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

class CharacterController;
class Collider;

/// What a collider has met, as it sees it.
class Collision : public Object {
public:
    static void describe(ClassOf<Collision>& it);

    Ref<Collider> collider;  // the other one
    Vector3 point{0};
    Vector3 normal{0};  // away from the other one
};

/// The same for a character controller on its way.
class ControllerColliderHit : public Collision {
public:
    static void describe(ClassOf<ControllerColliderHit>& it);

    Ref<CharacterController> controller;
    Vector3 moveDirection{0};
    float moveLength = 0;  // how far it had come
};

}  // namespace dorvo
