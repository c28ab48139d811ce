#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Zooms with the wheel or two fingers.
class MouseScale : public Component {
public:
    MouseScale() { log::notBuiltYet("MouseScale"); }
    static void describe(ClassOf<MouseScale>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
