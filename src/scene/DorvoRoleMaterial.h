/*
 * A component that reports its creation and each call of `resetEffect` through `log::notBuiltYet`;
 * it changes no material, whatever `shaderToo` says.
 */
#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// The look of a character.
class DorvoRoleMaterial : public Component {
public:
    DorvoRoleMaterial() { log::notBuiltYet("DorvoRoleMaterial"); }
    static void describe(ClassOf<DorvoRoleMaterial>& it) { it.extends<Component>(); }

    void resetEffect(bool shaderToo) { log::notBuiltYet("DorvoRoleMaterial::resetEffect"); }
};

}  // namespace dorvo
