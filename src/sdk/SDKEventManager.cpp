#include "sdk/SDKEventManager.h"

#include "core/DorvoDebug.h"
#include "engine/data/Json.h"
#include "engine/object/ClassOf.h"
#include "sdk/SDKProxyManager.h"

namespace dorvo::Tolvane {

void SDKEventManager::Send(const std::string& eventName, std::initializer_list<Field> data) {
    Ref<Dictionary> fields = create<Dictionary>(), command = create<Dictionary>();
    for (const Field& field : data) fields->set(field.first, field.second);
    command->set("eventName", eventName);
    command->set("eventData", data.size() == 0 ? Value("") : Value(fields));
    SDKProxyManager::Send(json::write(command));
}

void SDKEventManager::SetLanguage(const std::string& language) {
    std::string code = language == "en" ? "us" : language;
    DorvoDebug::Log("SetLanguage : ", code);
    Send("setLanguage", {{"language", code}});
}
void SDKEventManager::SetRoleRealNameAuth(const std::string& status) { SDKProxyManager::Set("RoleRealNameAuth", status); }
std::string SDKEventManager::GetVersionName() { return SDKProxyManager::Get("VersionName"); }

}  // namespace dorvo::Tolvane
