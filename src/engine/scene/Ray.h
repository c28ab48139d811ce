#pragma once
#include "engine/object/Math.h"

namespace dorvo {

/// A line of sight into the world.
struct Ray {
    Vector3 origin{0}, direction{0, 0, 1};
    Vector3 at(float distance) const { return origin + direction * distance; }
};

}  // namespace dorvo
