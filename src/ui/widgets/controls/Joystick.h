#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace dorvo {

class Animator;

/// The names of the animator's parameters that a `Joystick` feeds.
class AnimatorParameters : public Object {
public:
    static void describe(ClassOf<AnimatorParameters>& it);

    std::string moving, horizotal, vertical;
};

/// Moves an animated object in a direction for as long as a move is on, and tells its animator of both.
class Joystick : public Component {
public:
    static void describe(ClassOf<Joystick>& it);

    void BeginMove();
    void EndMove();
    void UpdateDirection(Vector3 direction);

    Ref<Animator> target;
    float speed = 2.5f;  // units a second, for a direction of length 1
    Ref<AnimatorParameters> parameters = create<AnimatorParameters>();

private:
    static Routine move(Ref<Joystick> self);
    void step();
    void stopMoving();

    Vector3 direction_{0};
    Ref<RunningRoutine> moving_;
};

}  // namespace dorvo
