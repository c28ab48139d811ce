#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// The player's ears: sounds are heard while one of these is running.
class SoundListener : public Component {
public:
    static void describe(ClassOf<SoundListener>& it);
    void onEnabled() override;
    void onDisabled() override;
};

}  // namespace dorvo
