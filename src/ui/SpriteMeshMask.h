#pragma once
#include "engine/scene/RectTransform.h"

namespace dorvo {

/// Clips a sprite mesh to a rectangle.
class SpriteMeshMask : public Component {
public:
    static void describe(ClassOf<SpriteMeshMask>& it) {
        it.extends<Component>();
        it.property("maskTransform", &SpriteMeshMask::maskTransform);
    }

    Ref<RectTransform> maskTransform;
};

}  // namespace dorvo
