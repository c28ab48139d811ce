#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// The render groups of a scene.
class SceneAssets : public Component {
public:
    SceneAssets() { log::notBuiltYet("SceneAssets"); }
    static void describe(ClassOf<SceneAssets>& it) { it.extends<Component>(); }

    void reflashRender() { log::notBuiltYet("SceneAssets::reflashRender"); }
};

}  // namespace dorvo
