#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Records the screen.
class Replay : public Component {
public:
    static void describe(ClassOf<Replay>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
