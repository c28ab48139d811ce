/*
 * Casts a ray by asking each running collider in turn, with no structure over them, and gathers
 * what they answer. The single raycast takes the front of the full sorted list, so both agree on
 * the order and cost about the same. Scripts reach both through the functions registered below.
 */
#include "engine/physics/Physics.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/object/ClassOf.h"
#include "engine/scene/Running.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

std::vector<RaycastHit> Physics::raycastAll(const Ray& ray, float distance, std::uint32_t layers) {
    std::vector<RaycastHit> hits;
    float length = glm::length(ray.direction);
    // Also refuses a NaN length, which no comparison lets through.
    if (!(length > 0)) return hits;
    // With length 1, distances come out in world units: a direction of (0, 0, 5) measures like (0,
    // 0, 1).
    Ray unit{ray.origin, ray.direction / length};
    for (Collider* collider : Running<Collider>::all()) {
        // The mask keeps the shift below 32. Layers of 5, binary 101, let 0 and 2 be hit.
        if (collider->isDying() || !(layers >> (collider->sceneObject().layer() & 31) & 1)) continue;
        std::optional<Collider::Hit> hit = collider->cast(unit);
        if (hit && hit->distance <= distance)
            hits.push_back({Ref<Transform>(&collider->transform()), Ref<Collider>(collider), unit.at(hit->distance),
                            hit->normal, hit->distance});
    }
    // Stable, so that colliders at the same distance stay in the order they were asked.
    std::stable_sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
    return hits;
}

RaycastHit Physics::raycast(const Ray& ray, float distance, std::uint32_t layers) {
    std::vector<RaycastHit> hits = raycastAll(ray, distance, layers);
    return hits.empty() ? RaycastHit() : hits.front();
}

void Physics::describe(ClassOf<Physics>& it) {
    it.extends<Object>();
    it.abstract();
    it.function(
        "Raycast",
        +[](Vector3 origin, Vector3 direction, std::optional<float> distance, std::optional<std::int64_t> layers) {
            // Without layers from the script, -1 becomes 32 set bits: every layer.
            return raycast({origin, direction}, distance.value_or(anyDistance),
                           static_cast<std::uint32_t>(layers.value_or(-1)));
        });
    it.function(
        "RaycastAll",
        +[](Vector3 origin, Vector3 direction, std::optional<float> distance, std::optional<std::int64_t> layers) {
            return raycastAll({origin, direction}, distance.value_or(anyDistance),
                              static_cast<std::uint32_t>(layers.value_or(-1)));
        });
    it.takeAnyNumber({"Raycast", "RaycastAll"});  // endless rays
}
DORVO_CLASS(Physics);

}  // namespace dorvo
