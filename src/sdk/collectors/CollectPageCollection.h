#pragma once
#include "sdk/collectors/BaseCollection.h"

namespace dorvo::Tolvane {

/// Reports clicks (`PageCollectContants`). It begins off, whatever is stored, and keeps them until it is switched on.
class CollectPageCollection : public BaseCollection {
public:
    CollectPageCollection() : BaseCollection(Collection::prefs_switch_report_page, false) { bSwitch = false; }
    void SetSwitch(bool isOpen, bool isImmediateEffect) override;
    void Report(const std::string& pagesID, const std::string& buttonID);

private:
    std::vector<std::pair<std::string, std::string>> cache_page_a;
};

}  // namespace dorvo::Tolvane
