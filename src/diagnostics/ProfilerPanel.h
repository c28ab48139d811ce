#pragma once
#include <cstdint>

#include "engine/scene/Component.h"

namespace dorvo {

/// The developers' overlay, and the frame-rate meter behind it.
class ProfilerPanel : public Component {
public:
    static void describe(ClassOf<ProfilerPanel>& it);

    /// Called in every frame.
    static void UpdateFps();
    /// The measured frame rate, or the configured one while too little was measured.
    static std::int32_t getFps();

    static Ref<ProfilerPanel> profile;  // of the running scene
    bool cpu = false;                   // with figures of the processor

private:
    static std::int32_t measured_;
};

}  // namespace dorvo
