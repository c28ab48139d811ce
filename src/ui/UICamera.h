#pragma once
#include "engine/scene/SceneObject.h"

namespace dorvo {

/// What the pointer is on.
class UICamera : public Object {
public:
    static void describe(ClassOf<UICamera>& it) {
        it.extends<Object>();
        it.variable("hoveredObject", &hoveredObject);
    }
    static inline constinit Ref<SceneObject> hoveredObject;
};

}  // namespace dorvo
