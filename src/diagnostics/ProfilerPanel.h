#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// The developers' overlay.
class ProfilerPanel : public Component {
public:
    static void describe(ClassOf<ProfilerPanel>& it);
    void onStart() override { log::notBuiltYet("ProfilerPanel"); }

    static Ref<ProfilerPanel> profile;  // of the running scene
    bool cpu = false;                   // with figures of the processor
};

}  // namespace dorvo
