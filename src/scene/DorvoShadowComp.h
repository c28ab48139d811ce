/*
 * A component with two separate resets, one for the shader and one for the shadow settings. Both,
 * like the constructor, just report through `log::notBuiltYet`.
 */
#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Receives the shadows of a scene.
class DorvoShadowComp : public Component {
public:
    DorvoShadowComp() { log::notBuiltYet("DorvoShadowComp"); }
    static void describe(ClassOf<DorvoShadowComp>& it) { it.extends<Component>(); }

    void resetShader() { log::notBuiltYet("DorvoShadowComp::resetShader"); }
    void resetShadowParam() { log::notBuiltYet("DorvoShadowComp::resetShadowParam"); }
};

}  // namespace dorvo
