#pragma once
#include "sdk/collectors/BaseCollection.h"

namespace dorvo::Tolvane {

/// Reports how a patch download goes (`PatchCollectionContants`). All fields but `ExtraParam` stay for the next report.
class PatchCollection : public BaseCollection {
public:
    PatchCollection() : BaseCollection(Collection::prefs_switch_report_patch, false) {}
    void Report(std::int32_t processState);

    std::int32_t EventType = 0, ErrorCode = 0;
    std::string PatchId, ErrorInfo, PatchUrl, ExtraParam;
    std::int64_t PatchSize = 0;  // a finished download reports it in the place of `ExtraParam`
};

}  // namespace dorvo::Tolvane
