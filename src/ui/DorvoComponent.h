#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/log/Log.h"

namespace dorvo {

/// Base of every widget and container.
class DorvoComponent : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoComponent>& it) { it.extends<DorvoBehaviour>(); }

    /// Hooks up the pointer events that were asked for.
    void callMouseEvent() { log::notBuiltYet("DorvoComponent::callMouseEvent"); }

    std::int32_t depth = 0;
};

}  // namespace dorvo
