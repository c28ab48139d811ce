#pragma once
#include "core/DorvoBehaviour.h"
#include "scene/controls/Pinch.h"

namespace dorvo {

/// Leads its camera around a target: one finger or the left button turns it, two fingers or the wheel zoom. It rests
/// under a modal mask.
class MouseOrbit : public DorvoBehaviour {
public:
    static void describe(ClassOf<MouseOrbit>& it);
    void onStart() override;
    void onUpdate() override;

    void setTarget(const Ref<Transform>& transform) { target = transform; }
    /// Back to where it stood at its start, unless that was the origin.
    void resumeCam();

    Ref<Transform> target;
    Vector3 targetPos{0}, position{0};  // of the target and of the camera, as of the last step

    // Turning, in degrees: x is the yaw, y the pitch.
    float x = 0, y = 0;
    float xSpeed = 8, ySpeed = 4;  // a quarter of that on phones
    float xMinLimit = -13, xMaxLimit = 13, yMinLimit = 10, yMaxLimit = 30;
    bool isActivated = true;

    // Zooming: `distanceLerp` is the distance in use. It follows `scrollDist` in a pinch, else `distance`.
    bool scrollMouseBool = false;
    float distanceLerp = 0, scrollDist = 0, distance = 41.5f;
    float zoomMin = 3, zoomMax = 10, scrollSpeed = 20;

    /// False is the fixed view: as far away as it may be, but in front of what has the tag "build".
    bool rotateCameraBool = true;
    Vector3 camAngle{0};  // its rotation there; zero keeps what it has

    static inline Vector3 angle{0};  // the rotation with which the last one started

private:
    void ScrollMouse();
    void zoomByPinch();
    void zoomByWheel();
    void RotateCamera();
    void CalDistance();
    void adjustPos(Vector3 wanted);
    Quaternion orbitRotation() const { return fromEulerAngles({y, x, 0}); }
    Vector3 orbitPosition() const;

    Pinch pinch_;
    Vector3 cacheCamPos_{0};
    Quaternion cacheCamRot_{1, 0, 0, 0};
    bool firstClickBool_ = false;  // the first step, which goes without the speeds, is over
};

}  // namespace dorvo
