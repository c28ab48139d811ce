#include "engine/physics/SphereCollider.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/object/ClassOf.h"

namespace dorvo {

std::optional<Collider::Hit> SphereCollider::cast(const Ray& ray) const {
    Vector3 scale = glm::abs(transform().worldScale());
    return castSphere(ray, transform().toWorld(center()), radius_ * std::max({scale.x, scale.y, scale.z}));
}

void SphereCollider::describe(ClassOf<SphereCollider>& it) {
    it.extends<Collider>();
    it.field("radius", &SphereCollider::radius, &SphereCollider::setRadius);
}
DORVO_CLASS(SphereCollider);

}  // namespace dorvo
