/*
 * A component that reports its creation and each call of `resetShader` through `log::notBuiltYet`,
 * and otherwise leaves the scene as it is.
 */
#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// A character's shadow.
class DorvoRoleShadow : public Component {
public:
    DorvoRoleShadow() { log::notBuiltYet("DorvoRoleShadow"); }
    static void describe(ClassOf<DorvoRoleShadow>& it) { it.extends<Component>(); }

    void resetShader() { log::notBuiltYet("DorvoRoleShadow::resetShader"); }
};

}  // namespace dorvo
