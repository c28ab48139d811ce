#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

class Sprite;

/// A picture with the sprites on it.
class UIAtlas : public Component {
public:
    static void describe(ClassOf<UIAtlas>& it) { it.extends<Component>(); }

    Ref<Sprite> getSprite(const std::string& name) {
        log::notBuiltYet("UIAtlas::getSprite");
        return nullptr;
    }
};

}  // namespace dorvo
