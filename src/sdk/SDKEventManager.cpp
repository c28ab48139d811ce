#include "sdk/SDKEventManager.h"

#include <nlohmann/json.hpp>

#include "core/DorvoDebug.h"
#include "sdk/SDKProxyManager.h"

namespace dorvo::Tolvane {

void SDKEventManager::Send(const std::string& eventName, std::initializer_list<Field> data) {
    nlohmann::ordered_json command{{"eventName", eventName}, {"eventData", ""}};
    for (const Field& field : data) {
        if (command["eventData"].is_string()) command["eventData"] = nlohmann::ordered_json::object();
        command["eventData"][field.first] = field.second;
    }
    SDKProxyManager::Send(command.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
}

void SDKEventManager::SetLanguage(const std::string& language) {
    std::string code = language == "en" ? "us" : language;
    DorvoDebug::Log("SetLanguage : ", code);
    Send("setLanguage", {{"language", code}});
}
void SDKEventManager::SetRoleRealNameAuth(const std::string& status) { SDKProxyManager::Set("RoleRealNameAuth", status); }
std::string SDKEventManager::GetVersionName() { return SDKProxyManager::Get("VersionName"); }

}  // namespace dorvo::Tolvane
