/*
 * Builds one start-up event from a step's number and the fields that the caller has set before,
 * and sends nothing while the switch is off. An ErrorCode or ErrorInfo goes out with each later
 * step until the caller overwrites it.
 */
#include "sdk/collectors/StartupCollection.h"

#include "sdk/CollectionManager.h"
#include "sdk/ProxyEvent2.h"

namespace dorvo::Tolvane {

void StartupCollection::Report(std::int32_t eventId) {
    if (!bSwitch) return;
    Send(ProxyEvent2::SDK_COLLECT_STARTUP, {{"eventId", std::to_string(eventId)},
                                            {"startUpType", StartUpType},
                                            {"errorInfo", ErrorInfo},
                                            {"url", ""},
                                            {"extraParams", ExtraParam},
                                            {"errorCode", std::to_string(ErrorCode)},
                                            {"isMainLand", CollectionManager::GetIsMainLand()}});
}

}  // namespace dorvo::Tolvane
