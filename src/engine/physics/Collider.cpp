#include "engine/physics/Collider.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "engine/object/ClassOf.h"
#include "engine/scene/Running.h"

namespace dorvo {

void Collider::onEnabled() { Running<Collider>::add(*this); }
void Collider::onDisabled() { Running<Collider>::remove(*this); }

std::optional<Collider::Hit> Collider::castSphere(const Ray& ray, Vector3 center, float radius) {
    Vector3 from = ray.origin - center;
    float along = glm::dot(from, ray.direction), beyond = glm::dot(from, from) - radius * radius;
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
