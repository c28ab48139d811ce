/*
 * Moves an object through its character controller in fixed steps, as a thrown body. myAwake()
 * finds or adds the controller and the collider proxy and hooks fly() to the fixed step.
 * beginFly() sets the starting velocity, and each fly() then changes that velocity and moves the
 * controller by it. The contact flags of the latest move are kept for scripts to read.
 */
#include "scene/models/FlyToyHelper.h"

#include "core/DorvoEventEnum.h"
#include "engine/physics/Collision.h"
#include "engine/physics/FixedStep.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/time/Clock.h"
#include "scene/OwnEvent.h"
#include "scene/models/OnColliderProxy.h"

namespace dorvo {

void FlyToyHelper::myAwake() {
    DorvoBehaviour::myAwake();
    if (!controller_) controller_ = getOrAdd<CharacterController>(sceneObject());
    if (!colliderProxy_) colliderProxy_ = getOrAdd<OnColliderProxy>(sceneObject());
    FixedStep::listen(this, &FlyToyHelper::fly);
}

Ref<CharacterController> FlyToyHelper::getCharacterController() {
    forceInit();
    return controller_;
}

Ref<OnColliderProxy> FlyToyHelper::getOnColliderProxy() {
    forceInit();
    return colliderProxy_;
}

// A second call in mid-flight starts over: the old velocity is replaced, not added to.
void FlyToyHelper::beginFly(Vector2 direction) {
    if (!mayFly) return;
    in_dir_ = finite(direction, "a direction");
    dir_ = Vector3(0, speed, 0);
    canFly = true;
}

void FlyToyHelper::fly() {
    if (!mayFly || !canFly || !controller_) return;
    auto seconds = static_cast<float>(Clock::delta());
    // The velocity changes first and the move uses the new value. With speed 10, gravity 20 and a
    // step of 0.02 s, the upward velocity drops to 9.6 and the object rises by 0.192.
    dir_ += Vector3(in_dir_.x * xz_speed, -gravity, in_dir_.y * xz_speed) * seconds;
    flags_ = controller_->move(dir_ * seconds);
}

void FlyToyHelper::onControllerHit(const Ref<ControllerColliderHit>& hit) {
    // fly() stores the flags only when move() has returned, so they are fetched here before the
    // event goes out.
    flags_ = hit->controller->collisionFlags();  // its listeners ask at once
    sendOwnEvent(*this, DorvoEventEnum::OnControllerColliderHit, hit);
}

void FlyToyHelper::describe(ClassOf<FlyToyHelper>& it) {
    it.extends<DorvoBehaviour>();
    it.field("isEnabled", &FlyToyHelper::mayFly);
    it.field("canFly", &FlyToyHelper::canFly);
    it.field("speed", &FlyToyHelper::speed);
    it.field("gravity", &FlyToyHelper::gravity);
    it.field("xz_speed", &FlyToyHelper::xz_speed);
    it.field("controller", &FlyToyHelper::controller_);
    it.field("colliderProxy", &FlyToyHelper::colliderProxy_);
    it.operation("beginFly", &FlyToyHelper::beginFly);
    it.operation("setCanFly", &FlyToyHelper::setCanFly);
    it.operation("getFlags", &FlyToyHelper::getFlags);
    it.operation("getCharacterController", &FlyToyHelper::getCharacterController);
    it.operation("getOnColliderProxy", &FlyToyHelper::getOnColliderProxy);
}
DORVO_CLASS(FlyToyHelper);

}  // namespace dorvo
