#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// What a light that shines along its object's forward axis is set to. It lights nothing by itself: shaders read their
/// light from their material.
class Light : public Component {
public:
    static void describe(ClassOf<Light>& it);

    Color color;
    float intensity = 1;
};

}  // namespace dorvo
