#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// While it runs, the path agent beside it heads straight for the farthest corner that it sees.
class FunnelModifier : public Component {
public:
    static void describe(ClassOf<FunnelModifier>& it);
};

}  // namespace dorvo
