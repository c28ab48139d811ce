#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/physics/CharacterController.h"

namespace dorvo {

class OnColliderProxy;

/// Throws a toy up and lets it fall, while it gathers speed sideways. It sends "OnControllerColliderHit" with the hit
/// whenever it meets something, and flies until the scripts stop it.
class FlyToyHelper : public DorvoBehaviour, public ControllerListener {
public:
    static void describe(ClassOf<FlyToyHelper>& it);
    void onControllerHit(const Ref<ControllerColliderHit>& hit) override;

    /// The direction's x is the world's x, its y the world's z.
    void beginFly(Vector2 direction);
    /// It keeps its velocity meanwhile.
    void setCanFly(bool can) { canFly = can; }
    /// Where it was touched in its last step: see `CharacterController::Flags`.
    std::int32_t getFlags() const { return flags_; }
    // Each is added to its object when that has none.
    Ref<CharacterController> getCharacterController();
    Ref<OnColliderProxy> getOnColliderProxy();

    bool mayFly = false;     // at all; "isEnabled" to scripts and templates
    bool canFly = false;     // a flight is under way
    std::int32_t speed = 0;  // upwards, at the start
    // Gained in each second.
    float gravity = 0;
    std::int32_t xz_speed = 0;

protected:
    void myAwake() override;

private:
    void fly();

    Ref<CharacterController> controller_;
    Ref<OnColliderProxy> colliderProxy_;
    Vector3 dir_{0};     // its velocity
    Vector2 in_dir_{0};  // where it is steered
    std::int32_t flags_ = 0;
};

}  // namespace dorvo
