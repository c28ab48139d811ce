#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

class SoundSource;

/// Plays sounds for the scripts.
class DorvoSound : public Component {
public:
    DorvoSound() { log::notBuiltYet("DorvoSound"); }
    static void describe(ClassOf<DorvoSound>& it) { it.extends<Component>(); }

    Ref<SoundSource> audioSc;
};

}  // namespace dorvo
