#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Draws the trail of a finger.
class DrawLine : public Component {
public:
    DrawLine() { log::notBuiltYet("DrawLine"); }
    static void describe(ClassOf<DrawLine>& it) { it.extends<Component>(); }

    void release() { log::notBuiltYet("DrawLine::release"); }
};

}  // namespace dorvo
