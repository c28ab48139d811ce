#pragma once
#include "effects/steps/HEffectBase.h"
#include "engine/scene/Transform.h"

namespace dorvo {

class Camera;

/// Turns its object towards the camera, and then about one of its own axes.
class HEffectBillboard : public HEffectBase {
public:
    static void describe(ClassOf<HEffectBillboard>& it);
    enum class AXIS_TYPE { AXIS_FORWARD, AXIS_BACK, AXIS_RIGHT, AXIS_LEFT, AXIS_UP, AXIS_DOWN };
    enum class ROTATION { NONE, RND, ROTATE };
    enum class AXIS { X, Y, Z };

    void onEnabled() override;

    Ref<Camera> lookedCamera;      // none: the main one
    bool uesLookAtCamera = false;  // off: it keeps `startEulerAngles` in the world
    Vector3 startEulerAngles{0};
    bool lookAtCamera = false;   // at the camera itself rather than at its plane
    bool fixedObjectUp = false;  // its own up counts, not the camera's
    bool fixedStand = false;     // it doesn't lean forwards or back
    AXIS_TYPE frontAxis = AXIS_TYPE::AXIS_FORWARD;
    ROTATION rotationMode = ROTATION::NONE;
    AXIS rotationAxis = AXIS::Z;
    float rotationValue = 180;  // degrees a second

protected:
    void prepare() override;
    void _Run(float runTime, float frameTime) override;
    void undo() override { transform().setLocalRotation(_originValue); }

private:
    Quaternion facing() const;

    float _randValue = 0;
    Quaternion _originValue{1, 0, 0, 0};
};

}  // namespace dorvo
