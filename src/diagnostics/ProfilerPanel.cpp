#include "diagnostics/ProfilerPanel.h"

#include "config/DorvoEngConfig.h"
#include "engine/time/Clock.h"

namespace dorvo {

constinit Ref<ProfilerPanel> ProfilerPanel::profile;
std::int32_t ProfilerPanel::measured_ = 0;

void ProfilerPanel::UpdateFps() {
    // Five times a second, the average of the frames since the last time.
    static double left = 0.2, sum = 0;
    static std::int32_t frames = 0;
    if (Clock::delta() <= 0 && Clock::scale() > 0) return;
    left -= Clock::delta();
    sum += Clock::scale() > 0 ? Clock::scale() / Clock::delta() : 0;
    ++frames;
    if (left > 0) return;
    measured_ = static_cast<std::int32_t>(sum / frames);
    left = 0.2;
    sum = frames = 0;
}

std::int32_t ProfilerPanel::getFps() { return measured_ > 5 ? measured_ : DorvoEngConfig::targetFrameRate; }

void ProfilerPanel::describe(ClassOf<ProfilerPanel>& it) {
    it.extends<Component>();
    it.variable("profile", &ProfilerPanel::profile);
}
DORVO_CLASS(ProfilerPanel);

}  // namespace dorvo
