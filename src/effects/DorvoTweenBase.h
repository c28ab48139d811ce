#pragma once
#include "core/DorvoDyBehaviour.h"
#include "engine/log/Log.h"

namespace dorvo {

/// Base of the framework's own tweens.
class DorvoTweenBase : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoTweenBase>& it) { it.extends<DorvoDyBehaviour>(); }

protected:
    /// Stops it and lets go of its target.
    void onEnd() override { log::notBuiltYet("DorvoTweenBase"); }
};

}  // namespace dorvo
