#include "engine/drawing/Frustum.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/mat3x3.hpp>
#include <glm/matrix.hpp>

namespace dorvo {

BoundingSphere BoundingSphere::transformed(const glm::mat4& matrix) const {
    // The longest axis alone would miss a slant, which comes of turning something below an uneven scale.
    glm::mat3 axes(matrix), products = glm::transpose(axes) * axes;
    float most = 0;
    for (int i = 0; i < 3; ++i) most = std::max(most, glm::dot(glm::abs(products[i]), Vector3(1)));
    return {matrix * Vector4(center, 1), radius * std::sqrt(most)};
}

Frustum::Frustum(const glm::mat4& worldToClip) {
    glm::mat4 rows = glm::transpose(worldToClip);
    for (int i = 0; i < 6; ++i) planes_[i] = i & 1 ? rows[3] - rows[i / 2] : rows[3] + rows[i / 2];
}

bool Frustum::touches(const BoundingSphere& sphere) const {
    return std::ranges::none_of(planes_, [&](const Vector4& plane) {
        return glm::dot(plane, Vector4(sphere.center, 1)) < -sphere.radius * glm::length(Vector3(plane));
    });
}

}  // namespace dorvo
