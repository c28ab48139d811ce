/*
 * Casts rays from the pointer, a screen point or a world point into the 3D scenes. Each query
 * first asks whether UI or the side bars stop it, then picks a camera if it needs one, and casts
 * inside `orNothing`, so that a failure looks like a miss. The checks differ from query to query,
 * and `stopAtUI` switches all of them off together.
 */
#include "scene/SceneRays.h"

#include <glm/geometric.hpp>

#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/ui/events/EventSystem.h"
#include "ui/DorvoUIRoot.h"

namespace dorvo {
namespace {

constexpr float pointerReach = 1000;
// A pointer x beyond this counts as no pointer at all; `cameraRaycastHit` alone tests it.
constexpr float offEveryScreen = 1000000;

const Ref<Camera>& cameraOf(std::int32_t type) {
    return type == 0 ? DorvoCore::popSceneCam : DorvoCore::battleMiddleCam;
}
// Layer 12 gives a mask with every bit set but bit 12. The `& 31` keeps the shift within the 32
// bits, so layer 32 leaves out layer 0.
std::uint32_t layersWithout(std::int32_t layer) { return ~(1u << (layer & 31)); }

bool uiStopsPointer() { return SceneRays::stopAtUI && SceneRays::IsPointerOverUIObject(Input::mousePosition()); }
bool barStops(Vector2 point) {
    const Ref<DorvoUIRoot>& root = DorvoUIRoot::Instance();
    return SceneRays::stopAtUI && root && root->checkClickInLeftOrRight(point.x, point.y);
}

// A missing camera ends up here as an exception too. The caller gets the empty value of the cast's
// own type: a null transform, a blank hit or an empty list.
template <class F>
auto orNothing(F&& cast) -> decltype(cast()) {
    try {
        return cast();
    } catch (const std::exception&) {
        return {};
    }
}

}  // namespace

bool SceneRays::IsPointerOverUIObject(Vector2 position) { return static_cast<bool>(EventSystem::objectAt(position)); }

Ref<Transform> SceneRays::cameraRaycastHit(std::int32_t cameraType) {
    Vector2 pointer = Input::mousePosition();
    if (pointer.x > offEveryScreen || uiStopsPointer() || barStops(pointer)) return nullptr;
    return orNothing([&] {
        const Ref<Camera>& camera = cameraOf(cameraType);
        return Physics::raycast(camera->screenToRay(pointer), pointerReach, camera->cullingMask).transform;
    });
}

RaycastHit SceneRays::cameraRaycastHit2(std::int32_t cameraType, std::int32_t layerLeftOut) {
    // The UI is tested here because `cameraRaycastHit3` tests only the side bars.
    if (uiStopsPointer()) return {};
    return cameraRaycastHit3(cameraType, Vector3(Input::mousePosition(), 0), pointerReach, layerLeftOut);
}

RaycastHit SceneRays::cameraRaycastHit3(std::int32_t cameraType, Vector3 point, float distance,
                                        std::int32_t layerLeftOut) {
    if (barStops(Vector2(point))) return {};
    return orNothing([&] {
        Ray ray = cameraOf(cameraType)->screenToRay(Vector2(point));
        return Physics::raycast(ray, distance, layersWithout(layerLeftOut));
    });
}

std::vector<RaycastHit> SceneRays::cameraRaycastAllHit(std::int32_t cameraType, Vector3 point, float distance,
                                                       std::int32_t layerLeftOut) {
    // Tests the mouse position, not `point`, so UI under the pointer stops the query wherever
    // `point` lies.
    if (uiStopsPointer()) return {};
    return orNothing([&] {
        Ray ray = cameraOf(cameraType)->screenToRay(Vector2(point));
        return Physics::raycastAll(ray, distance, layersWithout(layerLeftOut));
    });
}

std::vector<RaycastHit> SceneRays::cameraRaycastAllHit2(std::int32_t, Vector3 from, Vector3 to, float distance,
                                                        std::int32_t layerLeftOut) {
    if (uiStopsPointer()) return {};
    return orNothing([&] {
        // `to` gives only the direction. From z 0 towards z 2 with a `distance` of 50, the ray
        // goes on to z 50.
        return Physics::raycastAll(Ray{from, glm::normalize(to - from)}, distance, layersWithout(layerLeftOut));
    });
}

}  // namespace dorvo
