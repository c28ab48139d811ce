#pragma once
#include "engine/object/Math.h"

namespace dorvo {

/// Where things of the 3D scenes show in the UI.
class DorvoCameraUtils {
public:
    /// The UI's world point at which the pop-up scene camera shows a world point.
    static Vector3 worldToScreen2(Vector3 point);
    /// The UI's world point under the mouse.
    static Vector3 getMousePosInUI();
};

}  // namespace dorvo
