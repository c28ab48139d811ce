#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// An effect with its timed steps and sounds.
class EffectInfoEditor : public Component {
public:
    static void describe(ClassOf<EffectInfoEditor>& it) { it.extends<Component>(); }

    bool soundEnabled = true;
    std::int32_t preCacheDisTime = 0;  // frames
};

}  // namespace dorvo
