#pragma once
#include "engine/physics/Collider.h"

namespace dorvo {

/// What a ray has hit. An empty one has no transform.
struct RaycastHit {
    Ref<Transform> transform;
    Ref<Collider> collider;
    Vector3 point{0}, normal{0};
    float distance = 0;

    /// The record that scripts read, with the same names.
    operator Value() const;
};

template <>
struct Convert<RaycastHit> {
    static constexpr Parameter parameter{ParameterKind::any};
    static void write(Call& call, const RaycastHit& hit) { call.answer(Value(hit)); }
};

}  // namespace dorvo
