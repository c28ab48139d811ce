#pragma once
#include <vector>

#include "engine/physics/CapsuleCollider.h"

namespace dorvo {

class ControllerColliderHit;

/// For a component beside a character controller: hears of each collider that a move has met, before that returns.
class ControllerListener {
public:
    virtual ~ControllerListener() = default;
    virtual void onControllerHit(const Ref<ControllerColliderHit>& hit) = 0;
};

/// A capsule that is moved by hand and stopped by colliders, however fast it is. It slides along walls and steep slopes
/// and stands on gentle ones. It passes through triggers and through what is part of its own object.
class CharacterController : public CapsuleCollider {
public:
    static void describe(ClassOf<CharacterController>& it);
    enum Flags : std::int32_t { sides = 1, above = 2, below = 4 };

    /// Moves its object, and answers where it was touched. While it doesn't run it stays.
    std::int32_t move(Vector3 motion);
    /// Of the last move.
    std::int32_t collisionFlags() const { return flags_; }
    bool isGrounded() const { return flags_ & below; }

    /// With a thin skin, so that what it rests on stays in contact.
    Shape shape() const override;

    float slopeLimit = 45;  // degrees

private:
    struct Way;
    void pushOut(Way& way);
    std::int32_t sideOf(Vector3 normal) const;
    void tell(const Ref<ControllerColliderHit>& hit);

    std::int32_t flags_ = 0;
};

}  // namespace dorvo
