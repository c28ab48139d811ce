/*
 * Sends a page click at once while the switch is on and queues it otherwise; switching on replays
 * the queue in its old order.
 */
#include "sdk/collectors/CollectPageCollection.h"

#include "sdk/ProxyEvent2.h"

namespace dorvo::Tolvane {

void CollectPageCollection::SetSwitch(bool isOpen, bool isImmediateEffect) {
    BaseCollection::SetSwitch(isOpen, isImmediateEffect);
    if (!bSwitch) return;
    // The member is emptied before the loop, so a second switch-on replays nothing.
    for (auto& [page, button] : std::exchange(cache_page_a, {})) Report(page, button);
}

void CollectPageCollection::Report(const std::string& pagesID, const std::string& buttonID) {
    if (bSwitch)
        Send(ProxyEvent2::SDK_COLLECT_PAGE, {{"modleID", "game"}, {"pagesID", pagesID}, {"buttonID", buttonID}});
    else
        cache_page_a.emplace_back(pagesID, buttonID);
}

}  // namespace dorvo::Tolvane
