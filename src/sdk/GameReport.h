#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

/// Tells the report server how far a new player gets through the start: on phones only, never a step behind the
/// furthest one, and no more once there is a role. Nobody reads the answer.
class GameReport : public Object {
public:
    static void describe(ClassOf<GameReport>& it);

    /// The step is one of `Tolvane::StartupContants`, as a text.
    static void gameReportData(const std::string& id) { gameReportDataByDefault(id, ""); }
    /// International builds send `exp` along.
    static void gameReportDataByDefault(const std::string& id, const std::string& exp);
    /// Up to its first "/".
    static std::string getoperatingSystem();

    static inline bool toggle_1 = true;  // the remote configuration can switch the reports off
    static inline std::string timerNum;  // when this device reported first

private:
    static bool advanceTo(std::int32_t step);
    static void post(const std::string& id, const std::string& exp);
};

}  // namespace dorvo
