/*
 * Builds one patch event from a process state and the fields that the caller has filled in before.
 */
#include "sdk/collectors/PatchCollection.h"

#include "sdk/CollectionContants.h"
#include "sdk/CollectionManager.h"
#include "sdk/ProxyEvent2.h"

namespace dorvo::Tolvane {

void PatchCollection::Report(std::int32_t processState) {
    if (!bSwitch) return;
    // In the finished state a PatchSize of 2048 goes out as "2048", and ExtraParam isn't sent.
    const bool isFinished = processState == PatchCollectionContants::patch_download_finsh;
    Send(ProxyEvent2::SDK_COLLECT_PATCH, {{"eventType", std::to_string(EventType)},
                                          {"processState", std::to_string(processState)},
                                          {"patchId", PatchId},
                                          {"errorInfo", ErrorInfo},
                                          {"url", PatchUrl},
                                          {"extraParams", isFinished ? std::to_string(PatchSize) : ExtraParam},
                                          {"errorCode", std::to_string(ErrorCode)},
                                          {"isMainLand", CollectionManager::GetIsMainLand()}});
    // Belongs to one sent report only. With the switch off the method returns earlier and keeps
    // it.
    ExtraParam.clear();
}

}  // namespace dorvo::Tolvane
