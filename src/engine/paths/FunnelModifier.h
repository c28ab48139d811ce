#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// While it runs, the path agent beside it leaves out a corner of its way when it sees the next.
class FunnelModifier : public Component {
public:
    static void describe(ClassOf<FunnelModifier>& it);
};

}  // namespace dorvo
