#include "diagnostics/ProfilerPanel.h"

#include "config/DorvoEngConfig.h"
#include "engine/log/Log.h"

namespace dorvo {

constinit Ref<ProfilerPanel> ProfilerPanel::profile;

void ProfilerPanel::UpdateFps() { log::notBuiltYet("ProfilerPanel"); }

std::int32_t ProfilerPanel::getFps() { return DorvoEngConfig::targetFrameRate; }

void ProfilerPanel::describe(ClassOf<ProfilerPanel>& it) {
    it.extends<Component>();
    it.variable("profile", &ProfilerPanel::profile);
}

}  // namespace dorvo
