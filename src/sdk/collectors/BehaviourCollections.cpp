#include "sdk/collectors/BehaviourCollections.h"

#include <string>

namespace dorvo::Tolvane {

void GameBehaviourFullCollection::Report(std::int32_t eventId) {
    if (!bSwitch) return;
    SendGameBehaviourEvent("1", {{"pageId", std::to_string(eventId)},
                                 {"moduleId", ModuleId},
                                 {"buttonId", ButtonId},
                                 {"extraParams", ExtraParam}});
    ModuleId = ButtonId = ExtraParam = "";
}

void GameBehaviourCustomCollection::Report(std::int32_t eventId, const std::string& funmelId) {
    if (!bSwitch) return;
    SendGameBehaviourEvent("2", {{"pageId", std::to_string(eventId)},
                                 {"funnel", funmelId},
                                 {"moduleId", ModuleId},
                                 {"buttonId", ButtonId},
                                 {"extraParams", ExtraParam}});
    ModuleId = ButtonId = ExtraParam = "";
}

void GameBehaviourExceptionCollection::Report(const std::string& exectionType) {
    if (!bSwitch) return;
    SendGameBehaviourEvent("3", {{"type", exectionType},
                                 {"errorCode", std::to_string(ErrorCode)},
                                 {"url", ErrorUrl},
                                 {"errorInfo", ErrorInfo},
                                 {"extraParams", ExtraParam}});
    ErrorCode = 0;
    ErrorUrl = ErrorInfo = ExtraParam = "";
}

void GameBehaviourStepCollection::Report(std::int32_t eventId) {
    if (!bSwitch) return;
    SendGameBehaviourEvent(
        "4",
        {{"pageId", std::to_string(eventId)}, {"errorCode", std::to_string(ErrorCode)}, {"extraParams", ExtraParam}});
    ErrorCode = 0;
    ExtraParam.clear();
}

}  // namespace dorvo::Tolvane
