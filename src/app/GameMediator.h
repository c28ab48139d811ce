#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Does nothing; scenes carry it.
class GameMediator : public Component {
public:
    static void describe(ClassOf<GameMediator>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
