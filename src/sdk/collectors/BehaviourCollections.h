#pragma once
#include "sdk/collectors/BaseCollection.h"

namespace dorvo::Tolvane {

// The collectors of what the player does. Each makes its record and empties its fields; no record leaves the device.

class GameBehaviourFullCollection : public BaseCollection {
public:
    GameBehaviourFullCollection() : BaseCollection(Collection::prefs_switch_report_behaviour_full, false) {}
    void Report(std::int32_t eventId);

    std::string ModuleId, ButtonId, ExtraParam;
};

class GameBehaviourCustomCollection : public BaseCollection {
public:
    GameBehaviourCustomCollection() : BaseCollection(Collection::prefs_switch_report_behaviour_customevent, false) {}
    void Report(std::int32_t eventId, const std::string& funmelId);

    std::string ModuleId, ButtonId, ExtraParam;
};

class GameBehaviourExceptionCollection : public BaseCollection {
public:
    GameBehaviourExceptionCollection() : BaseCollection(Collection::prefs_switch_report_behaviour_exception, false) {}
    void Report(const std::string& exectionType);

    std::int32_t ErrorCode = 0;
    std::string ErrorUrl, ErrorInfo, ExtraParam;
};

class GameBehaviourStepCollection : public BaseCollection {
public:
    GameBehaviourStepCollection() : BaseCollection(Collection::prefs_switch_report_behaviour_step, false) {}
    void Report(std::int32_t eventId);

    std::int32_t ErrorCode = 0;
    std::string ExtraParam;
};

}  // namespace dorvo::Tolvane
