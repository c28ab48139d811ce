#include "diagnostics/ProfilerPanel.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

constinit Ref<ProfilerPanel> ProfilerPanel::profile;

void ProfilerPanel::describe(ClassOf<ProfilerPanel>& it) {
    it.extends<Component>();
    it.variable("profile", &ProfilerPanel::profile);
}
DORVO_CLASS(ProfilerPanel);

}  // namespace dorvo
