#pragma once
#include "engine/scene/Transform.h"

namespace dorvo {

/// Trails a target and looks at it. Its x and y follow a point in the target's own frame; along the world's z it keeps
/// `distance` behind, wherever the target heads.
class SmoothCamera : public Component {
public:
    static void describe(ClassOf<SmoothCamera>& it);
    void onUpdate() override;

    void setTarget(const Ref<Transform>& transform) { target = transform; }
    void clearTarget();
    Ref<Transform> getTarget() const { return target; }
    /// At once, and to the very point in the target's frame.
    void immUpdate();

    Ref<Transform> target;
    float distance = 3, height = 2;
    float damping = 2, rotationDamping = 10;
    bool smoothRotation = true;
    Vector3 targetLookAtOffset{0};  // what it looks at, in the target's frame
    // For the scripts.
    std::int32_t modeType = 0;
    float bumperDistanceCheck = 2.5f, bumperCameraHeight = 1;
    Vector3 bumperRayOffset{0};

private:
    Vector3 wantedPosition() const { return target->toWorld({0, height, distance}); }
    Quaternion wantedRotation() const;
};

}  // namespace dorvo
