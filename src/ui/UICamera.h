#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// What the pointer is on, as the input manager found it.
class UICamera : public DorvoBehaviour {
public:
    static void describe(ClassOf<UICamera>& it);

    static Ref<SceneObject> hoveredObject;
};

}  // namespace dorvo
