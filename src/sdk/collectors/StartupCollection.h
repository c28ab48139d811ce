#pragma once
#include "sdk/collectors/BaseCollection.h"

namespace dorvo::Tolvane {

/// Reports the steps of the start (`StartupContants`). Its fields stay for the next report.
class StartupCollection : public BaseCollection {
public:
    StartupCollection() : BaseCollection(Collection::prefs_switch_report_startup, true) {}
    void Report(std::int32_t eventId);

    std::int32_t ErrorCode = 0;
    std::string ErrorInfo, StartUpType, ExtraParam;
};

}  // namespace dorvo::Tolvane
