#pragma once
#include <cstdint>
#include <vector>

#include "engine/physics/RaycastHit.h"

namespace dorvo {

/// Rays into the 3D scenes. Camera type 0 is that of the scenes in pop-ups, any other the battle camera. Without that
/// camera, or when the engine fails otherwise, nothing is hit.
class SceneRays {
public:
    static inline bool stopAtUI = true;  // a click on the UI doesn't reach into a scene

    static bool IsPointerOverUIObject(Vector2 screenPosition);
    /// What lies under the pointer, among all that the camera sees.
    static Ref<Transform> cameraRaycastHit(std::int32_t cameraType);
    /// The same among all layers but one.
    static RaycastHit cameraRaycastHit2(std::int32_t cameraType, std::int32_t layerLeftOut);
    /// The nearest hit under a point of the screen, whatever UI lies there; only the bars at the sides stop it.
    static RaycastHit cameraRaycastHit3(std::int32_t cameraType, Vector3 point, float distance,
                                        std::int32_t layerLeftOut);
    static std::vector<RaycastHit> cameraRaycastAllHit(std::int32_t cameraType, Vector3 point, float distance,
                                                       std::int32_t layerLeftOut);
    /// From one point of the world towards another. No camera is used.
    static std::vector<RaycastHit> cameraRaycastAllHit2(std::int32_t cameraType, Vector3 from, Vector3 to,
                                                        float distance, std::int32_t layerLeftOut);
};

}  // namespace dorvo
