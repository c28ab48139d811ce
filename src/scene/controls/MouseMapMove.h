#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Moves a camera rig sideways with a drag of the mouse. Its owner calls `update` in every frame.
class MouseMapMove : public DorvoBehaviour {
public:
    static void describe(ClassOf<MouseMapMove>& it);

    /// The rig stays between the x of the two points, whichever is the higher.
    void setTarget(Vector3 minPosition, Vector3 maxPosition, const Ref<SceneObject>& rig);
    void update();

    Vector3 minPos{0}, maxPos{0};
    Ref<SceneObject> cams;
    static inline float speed = 0.01f;  // units a pixel

private:
    float followedTo_ = 0;
};

}  // namespace dorvo
