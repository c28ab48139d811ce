/*
 * Treats a capsule as a line segment with a radius. shape works both out in the world from the
 * object's scale and rotation, and cast measures against that same segment. A ray can enter by
 * either round end or by the cylinder between them, so cast tries all three and keeps the nearest
 * hit.
 */
#include "engine/physics/CapsuleCollider.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/object/ClassOf.h"

namespace dorvo {

void CapsuleCollider::setDirection(std::int32_t axis) {
    // Thrown before anything is stored, so direction_ stays a valid index for the vectors in
    // shape.
    if (axis < 0 || axis > 2) throw ArgumentError("a capsule lies along axis 0, 1 or 2, not " + std::to_string(axis));
    direction_ = axis;
}

Shape CapsuleCollider::shape() const {
    Vector3 scale = glm::abs(transform().worldScale());
    // The cross-section stays round under an uneven scale, because the larger of the two scales
    // across the axis counts for both.
    float radius = std::abs(radius_) * std::max(scale[(direction_ + 1) % 3], scale[(direction_ + 2) % 3]);
    // Half the segment without the round ends: height 2 and radius 0.5 give 1 - 0.5 = 0.5. A
    // height below the diameter gives 0, which is a sphere.
    float half = std::max(height_ * scale[direction_] / 2 - radius, 0.0f);
    Vector3 axis(0);
    axis[direction_] = half;
    return {transform().toWorld(center()), {transform().rotation() * axis}, radius};
}

std::optional<Collider::Hit> CapsuleCollider::cast(const Ray& ray) const {
    // Named with its class, so that an override of shape, such as the one that adds a skin,
    // doesn't change what rays hit.
    auto [middle, halves, radius] = CapsuleCollider::shape();
    float half = glm::length(halves[0]);
    // A sphere has no axis to normalize, so any unit vector will do.
    Vector3 axis = half > 0 ? halves[0] / half : Vector3(0, 1, 0), from = ray.origin - middle;
    Vector3 nearest = axis * std::clamp(glm::dot(from, axis), -half, half);
    // Nearer to the segment than the radius means that the ray starts inside.
    if (glm::dot(from - nearest, from - nearest) < radius * radius) return std::nullopt;

    // The first of the two round ends and the side.
    std::optional<Hit> hit = castSphere(ray, middle + axis * half, radius);
    auto keepNearer = [&](const std::optional<Hit>& other) {
        if (other && (!hit || other->distance < hit->distance)) hit = other;
    };
    keepNearer(castSphere(ray, middle - axis * half, radius));
    // Seen along the axis the cylinder is a circle, so the ray is flattened onto that plane and
    // cast against a sphere there. A ray along the axis has no speed across and can enter only by
    // an end.
    Vector3 across = ray.direction - axis * glm::dot(ray.direction, axis);
    if (float speed = glm::length(across); speed > 0) {
        Vector3 start = from - axis * glm::dot(from, axis);
        if (auto side = castSphere({start, across / speed}, Vector3(0), radius)) {
            // Back from the flattened length to that of the ray: 3 across at a speed of 0.6 is 5
            // along it.
            float distance = side->distance / speed;
            // Beyond the segment the cylinder doesn't exist, and the round ends decide.
            if (std::abs(glm::dot(from + ray.direction * distance, axis)) <= half)
                keepNearer(Hit{distance, side->normal});
        }
    }
    return hit;
}

void CapsuleCollider::describe(ClassOf<CapsuleCollider>& it) {
    it.extends<Collider>();
    it.field("radius", &CapsuleCollider::radius, &CapsuleCollider::setRadius);
    it.field("height", &CapsuleCollider::height, &CapsuleCollider::setHeight);
    it.field("direction", &CapsuleCollider::direction, &CapsuleCollider::setDirection);
}
DORVO_CLASS(CapsuleCollider);

}  // namespace dorvo
