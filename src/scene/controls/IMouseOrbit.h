#pragma once
#include <concepts>

#include "engine/scene/Transform.h"

namespace dorvo {

/// What a camera can follow: it says by itself which point that is, and counts for as long as it is valid. Both bases
/// of the framework's objects can.
template <class T>
concept IMouseOrbit = requires(T& target) {
    { target.isValid() } -> std::same_as<bool>;
    { target.getTransform() } -> std::same_as<Ref<Transform>>;
    { target.getMouseOrbitTargetPos() } -> std::same_as<Vector3>;
};

}  // namespace dorvo
