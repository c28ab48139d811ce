/*
 * Walks the target along the current direction, one step a frame, from a begin to an end. The
 * first call starts a routine that runs step() each frame; direction changes in between only
 * replace the vector that the next step reads. The running routine is the one piece of state that
 * begin and end share.
 */
#include "ui/widgets/controls/Joystick.h"

#include "engine/animation/Animator.h"
#include "engine/object/Finite.h"
#include "engine/scene/Transform.h"
#include "engine/time/Clock.h"

namespace dorvo {

void AnimatorParameters::describe(ClassOf<AnimatorParameters>& it) {
    it.extends<Object>();
    it.field("moving", &AnimatorParameters::moving);
    it.field("horizotal", &AnimatorParameters::horizotal);
    it.field("vertical", &AnimatorParameters::vertical);
}
DORVO_CLASS(AnimatorParameters);

void Joystick::BeginMove() {
    target->setFlag(parameters->moving, true);
    stopMoving();  // or a second begin would double its speed for good
    moving_ = start(move(Ref<Joystick>(this)));
}

void Joystick::EndMove() {
    stopMoving();
    // The target may have gone during the move, which also ends the loop in move().
    if (target) target->setFlag(parameters->moving, false);
}

// Goes through finite() before it is stored, as step() adds to the last position and a bad number
// would stay in it.
void Joystick::UpdateDirection(Vector3 direction) { direction_ = finite(direction, "direction"); }

void Joystick::stopMoving() {
    if (Ref<RunningRoutine> moving = std::exchange(moving_, nullptr)) moving->stop();
}

// Takes a Ref by value, so the widget lives as long as the suspended routine does.
Routine Joystick::move(Ref<Joystick> self) {
    while (self->target) {
        self->step();
        co_await nextFrame();
    }
}

void Joystick::step() {
    Transform& moved = target->transform();
    // With direction (1, 0, 0), speed 2.5 and a frame of 0.02 s it moves 0.05 along x.
    moved.setPosition(moved.position() + direction_ * static_cast<float>(Clock::delta()) * speed);
    target->setNumber(parameters->horizotal, direction_.x);
    target->setNumber(parameters->vertical, direction_.y);
}

void Joystick::describe(ClassOf<Joystick>& it) {
    it.extends<Component>();
    it.field("target", &Joystick::target);
    it.field("speed", &Joystick::speed);
    it.field("parameters", &Joystick::parameters);
    it.operation("BeginMove", &Joystick::BeginMove);
    it.operation("EndMove", &Joystick::EndMove);
    it.operation("UpdateDirection", &Joystick::UpdateDirection);
    it.holds(&Joystick::moving_);
}
DORVO_CLASS(Joystick);

}  // namespace dorvo
