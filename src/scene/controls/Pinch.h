#pragma once
#include "engine/object/Math.h"

namespace dorvo {

/// What the first two fingers do to each other.
struct Pinch {
    enum class Step { none, spread, closed };

    /// None unless both have moved in this frame. It compares with where they were at the last step, and notes where
    /// they are.
    Step step();

    Vector2 first{0}, second{0};
};

/// There is exactly one finger, and it has moved in this frame.
bool isOneFingerMoving();

}  // namespace dorvo
