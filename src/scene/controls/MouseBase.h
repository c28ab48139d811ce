#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Base of the gestures that move no camera by themselves.
class MouseBase : public Component {
public:
    static void describe(ClassOf<MouseBase>& it);
};

}  // namespace dorvo
