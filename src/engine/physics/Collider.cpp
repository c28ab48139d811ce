/*
 * Holds what the kinds of collider share. Switching one on or off enters it in or takes it off the
 * running list, which character moves and contact steps go through. Frame and castSphere are the
 * tools with which derived classes answer rays.
 */
#include "engine/physics/Collider.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/object/ClassOf.h"
#include "engine/scene/Running.h"

namespace dorvo {

// An override has to call this one and its counterpart, or the collider is missing from that list
// or stays in it.
void Collider::onEnabled() { Running<Collider>::add(*this); }
void Collider::onDisabled() { Running<Collider>::remove(*this); }

Collider::Frame::Frame(const Matrix& toWorld) {
    auto length = [&](int axis) { return glm::length(Vector3(toWorld[axis])); };
    Matrix upright = toWorld;
    for (int axis = 0; axis < 3; ++axis) {
        // Measured against the longest axis, so that a tiny object isn't taken for a flat one.
        if (length(axis) > 1e-6f * std::max({length(0), length(1), length(2)})) continue;
        extent[axis] = 0;
        // A flattened axis would leave the matrix without an inverse. With scale (2, 0, 3) the y
        // column becomes the unit normal of the xz plane, and extent.y 0 keeps the thickness at
        // none.
        Vector3 side = glm::cross(Vector3(toWorld[(axis + 1) % 3]), Vector3(toWorld[(axis + 2) % 3]));
        upright[axis] = Vector4(glm::normalize(side), 0);
    }
    toOwn = glm::inverse(upright);
}

std::optional<Collider::Hit> Collider::castSphere(const Ray& ray, Vector3 center, float radius) {
    Vector3 from = ray.origin - center;
    float along = glm::dot(from, ray.direction), beyond = glm::dot(from, from) - radius * radius;
    // Needs a direction of length 1. From 5 before the center of a sphere of radius 1, along is
    // -5, beyond 24 and depth 1, so the distance is 5 - 1 = 4.
    float depth = along * along - beyond;
    if (beyond < 0 || along > 0 || depth < 0) return std::nullopt;
    float distance = -along - std::sqrt(depth);
    return Hit{distance, glm::normalize(ray.at(distance) - center)};
}

void Collider::describe(ClassOf<Collider>& it) {
    it.extends<Component>();
    it.field("center", &Collider::center, &Collider::setCenter);
    it.field("isTrigger", &Collider::isTrigger);
}
DORVO_CLASS(Collider);

}  // namespace dorvo
