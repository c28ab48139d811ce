#pragma once
#include "sdk/collectors/BaseCollection.h"

namespace dorvo::Tolvane {

/// Reports network errors (`NetBehaviourExceptionContants`). A report empties its fields.
class ExceptionCollection : public BaseCollection {
public:
    ExceptionCollection() : BaseCollection(Collection::prefs_switch_report_exception, true) {}
    void Report();

    std::int32_t ErrorCode = 0;
    std::string ErrorInfo, ErrorUrl;
};

}  // namespace dorvo::Tolvane
