/*
 * Derives a world sphere from the transform at each call, so it needs no update when the object
 * moves; cast uses that same sphere.
 */
#include "engine/physics/SphereCollider.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/object/ClassOf.h"

namespace dorvo {

Shape SphereCollider::shape() const {
    Vector3 scale = glm::abs(transform().worldScale());
    // No halves: the box is a point. Radius 0.5 under scale (1, -3, 2) gives 1.5.
    return {transform().toWorld(center()), {}, std::abs(radius_) * std::max({scale.x, scale.y, scale.z})};
}

std::optional<Collider::Hit> SphereCollider::cast(const Ray& ray) const {
    Shape sphere = shape();
    return castSphere(ray, sphere.center, sphere.radius);
}

void SphereCollider::describe(ClassOf<SphereCollider>& it) {
    it.extends<Collider>();
    it.field("radius", &SphereCollider::radius, &SphereCollider::setRadius);
}
DORVO_CLASS(SphereCollider);

}  // namespace dorvo
