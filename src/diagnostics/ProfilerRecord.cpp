/*
 * Runs one recording as a routine: a countdown, the start and stop of the profiler's log, then a
 * time to read the result. The routine puts its progress into m_DebugInfo, which onUpdate draws in
 * each frame.
 */
#include "diagnostics/ProfilerRecord.h"

#include "core/DorvoTimeUtils.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Folders.h"
#include "engine/panels/Panel.h"
#include "engine/time/Clock.h"
#include "engine/time/Profiler.h"

namespace dorvo {

// Takes the reference by value, so the routine itself keeps the component alive across its waits.
Routine ProfilerRecord::record(Ref<ProfilerRecord> self) {
    const Wait second = seconds(1), timeToRead = seconds(10);
    for (int left = 5; left > 0; --left) {
        self->m_DebugInfo = "<color=blue>" + std::to_string(left) + "s后开始保存Profiler日志</color>";
        co_await second;
    }
    std::string stamp = DorvoTimeUtils::getFormat(Clock::localTicks(), "yyyyMMddHHmmss");
    std::string path = Folders::persistentData() + "/profiler_" + stamp + ".log";
    Profiler::startLog(path);
    for (int left = 5; left > 0; --left) {
        self->m_DebugInfo = "<color=red>" + std::to_string(left) + "s后结束保存Profiler日志</color>";
        co_await second;
    }
    try {
        Profiler::stopLog();
    } catch (const Error&) {
        self->destroy();  // or it would count "1" for good, and no other could be started
        throw;
    }
    self->m_DebugInfo = "保存完毕:" + path;
    co_await timeToRead;
    self->destroy();
}

void ProfilerRecord::onUpdate() {
    Panel({0, 0, float(Screen::width()), 0}).label("<size=50>" + m_DebugInfo + "</size>");
}

void ProfilerRecord::onDisabled() {
    // Comes before stopLog, which can throw an Error; the component is then already on its way
    // out.
    destroy();
    Profiler::stopLog();
}

void ProfilerRecord::describe(ClassOf<ProfilerRecord>& it) {
    it.extends<Component>();
    it.single();
    it.readOnly("m_DebugInfo", &ProfilerRecord::m_DebugInfo);
}
DORVO_CLASS(ProfilerRecord);

}  // namespace dorvo
