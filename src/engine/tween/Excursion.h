#pragma once
#include <glm/geometric.hpp>

#include "engine/object/Math.h"

namespace dorvo {

/// A value of an object that is led away from where it rests, and back. What else changes it meanwhile changes where it
/// rests, too.
struct Excursion {
    Vector3 rest{0}, left{0};  // how it was left, last

    Vector3 restNow(Vector3 now) const {
        if (now == left) return rest;
        bool isPutBack = glm::distance(now, rest) < 1e-3f;  // as by a layout
        return isPutBack ? now : rest + (now - left);
    }
};

}  // namespace dorvo
