#pragma once
#include "sdk/collectors/BaseCollection.h"

namespace dorvo::Tolvane {

/// Reports how far this device has ever come.
class GamCollection : public BaseCollection {
public:
    GamCollection() : BaseCollection(Collection::prefs_switch_report_gam, true) {}
    /// Only a status beyond all earlier ones is sent, unless `isMutiReport`.
    void Report(std::int32_t status, bool isMutiReport);
    void SetGamDomain(const std::string& gamDomain);

private:
    std::int32_t localId = 0;
};

}  // namespace dorvo::Tolvane
