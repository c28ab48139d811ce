#pragma once
#include <vector>

#include "engine/physics/RaycastHit.h"

namespace dorvo {

/// Rays against the running colliders. Each bit of `layers` lets one layer be hit.
class Physics : public Object {
public:
    static void describe(ClassOf<Physics>& it);

    static constexpr float anyDistance = 3.4e38f;
    /// The nearest hit; an empty one when there is none.
    static RaycastHit raycast(const Ray& ray, float distance = anyDistance, std::uint32_t layers = ~0u);
    /// Every collider on the way, the nearest first.
    static std::vector<RaycastHit> raycastAll(const Ray& ray, float distance = anyDistance, std::uint32_t layers = ~0u);
};

}  // namespace dorvo
