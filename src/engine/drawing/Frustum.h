#pragma once
#include <array>
#include <glm/mat4x4.hpp>

#include "engine/object/Math.h"

namespace dorvo {

struct BoundingSphere {
    Vector3 center{0};
    float radius = 0;

    /// One that holds it wherever the matrix takes it.
    BoundingSphere transformed(const glm::mat4& matrix) const;
};

/// The part of the world that a camera sees.
class Frustum {
public:
    explicit Frustum(const glm::mat4& worldToClip);

    /// False only when nothing of it can be seen.
    bool touches(const BoundingSphere& sphere) const;

private:
    std::array<Vector4, 6> planes_;  // facing inwards
};

}  // namespace dorvo
