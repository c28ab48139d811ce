#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Turns the camera around its target.
class MouseOrbit : public Component {
public:
    MouseOrbit() { log::notBuiltYet("MouseOrbit"); }
    static void describe(ClassOf<MouseOrbit>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
