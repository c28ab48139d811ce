#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace dorvo {

/// Counts down, records five seconds of the `Profiler` into the data folder, shows where, and removes itself.
class ProfilerRecord : public Component {
public:
    static void describe(ClassOf<ProfilerRecord>& it);

    void onStart() override { start(record(this)); }
    void onUpdate() override;
    /// Cut short, it saves what there is.
    void onDisabled() override;

    std::string m_DebugInfo;  ///< what it shows

private:
    static Routine record(Ref<ProfilerRecord> self);
};

}  // namespace dorvo
