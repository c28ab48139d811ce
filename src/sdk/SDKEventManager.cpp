/*
 * Turns calls from the game and its scripts into what the native SDK takes: commands, which Send
 * packs as a JSON object with a name and data, and single values, read or written by key.
 * SDKProxyManager carries both on, and nothing is kept here between calls. A command returns
 * nothing to its caller, while Get hands its text straight back. Scripts come in by the SDK_
 * methods, which write to the log before they use the same paths.
 */
#include "sdk/SDKEventManager.h"

#include "base/JsonObject.h"
#include "core/DorvoDebug.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "sdk/CollectionManager.h"
#include "sdk/SDKProxyManager.h"

namespace dorvo::Tolvane {

void SDKEventManager::Send(const std::string& eventName, const Fields& data) {
    Ref<Dictionary> fields = create<Dictionary>();
    for (auto& [key, value] : data) fields->set(key, value);
    Ref<JsonObject> command = create<JsonObject>();
    command->set("eventName", eventName);
    // Without fields the data is an empty text, never an empty dictionary: Send("doLogin") yields
    // eventName "doLogin" and eventData "".
    command->set("eventData", data.empty() ? Value("") : Value(fields));
    SDKProxyManager::Send(command);
}

std::string SDKEventManager::Get(const std::string& key) { return SDKProxyManager::Get(key); }
std::string SDKEventManager::Get(const std::string& key, Text argument) {
    // An absent argument becomes an empty text here, whereas a command would send it as null.
    return SDKProxyManager::Get(key, argument.value_or(""));
}
void SDKEventManager::Set(const std::string& key, Text value) { SDKProxyManager::Set(key, value.value_or("")); }

void SDKEventManager::SDK_Send(const std::string& eventName, Text eventData) {
    Fields data;
    std::string shown;
    // From "a*1^^b*2*3" come the fields a = "1" and b = "2*3". The empty piece between the carets
    // is dropped in silence, and only the first star of a piece divides it. A value can hold stars
    // but no caret, as there is no way to escape one.
    for (const std::string& piece : text::split(eventData.value_or(""), "^")) {
        const std::size_t star = piece.find('*');
        if (star == piece.npos) {
            if (!piece.empty()) DorvoDebug::LogWarning("SDK_Send skips a piece without '*'", eventName);
            continue;
        }
        // The value stays a text, so "encrypt*1" sends "1" where DoVoiceRecordStart sends the
        // number 1.
        const std::string key = piece.substr(0, star), value = piece.substr(star + 1);
        data.emplace_back(key, value);
        shown += (shown.empty() ? "" : "^") + key + "*" + secrets::masked(key, value);
    }
    // For saveGameInfo the data is left out of the log altogether. Other values are logged as
    // secrets::masked returns them, while Send gets them as they came.
    DorvoDebug::Log("SDK_Send", eventName, eventName == "saveGameInfo" ? "" : shown);
    Send(eventName, data);
}

std::string SDKEventManager::SDK_Get(const std::string& key) {
    DorvoDebug::Log("SDK_Get", key);
    return Get(key);
}

void SDKEventManager::SDK_Set(const std::string& key, Text value) {
    DorvoDebug::Log("SDK_Set", key, secrets::masked(key, value.value_or("")));
    Set(key, value);
}

void SDKEventManager::Init(Text is_in_review_state, Text is_use_https, Text is_use_review_url, Text sdk_type,
                           Text isMainLand, Text twitter_redirect_url, Text is_pre_status, Text fb_permissions,
                           Text customer_email, Text open_third_login, Text rw_permission,
                           Text close_permissondialog_again) {
    // The list doesn't follow the order of the parameters: https comes before the review state. As
    // all parameters share one type, swapped ones would still compile.
    Fields data{{"is_use_https", is_use_https},
                {"is_in_sh_state", is_in_review_state},
                {"is_use_sh_url", is_use_review_url},
                {"sdk_type", sdk_type},
                {"tl_sdk_type", sdk_type},
                {"isMainLand", isMainLand},
                {"twitter_redirect_url", twitter_redirect_url},
                {"is_preStatus", is_pre_status},
                {"FBPermissions", fb_permissions},
                {"customer_email", customer_email}};
    // Absent and empty count alike here: an empty rw_permission sends no such key, whereas an
    // empty customer_email is sent as it is.
    auto addUnlessEmpty = [&](const char* key, Text value) {
        if (value && !value->empty()) data.emplace_back(key, *value);
    };
    addUnlessEmpty("open_third_login", open_third_login);
    addUnlessEmpty("rw_permission", rw_permission);
    addUnlessEmpty("close_permissondialog_again", close_permissondialog_again);
    Send("doInit", data);
}

void SDKEventManager::Recharge(Text cash, Text callbackInfo, Text callbackUrl, Text count, Text orderNo, Text productId,
                               Text shopImageName, Text roleId, Text roleName, Text roleLevel, Text serverId,
                               Text serverName) {
    // The product goes out under two spellings of its key, with the same value in both.
    Send("doPay", {{"cash", cash},
                   {"callbackInfo", callbackInfo},
                   {"callbackUrl", callbackUrl},
                   {"count", count},
                   {"orderNo", orderNo},
                   {"productId", productId},
                   {"prodcutId", productId},
                   {"shopImageName", shopImageName},
                   {"roleId", roleId},
                   {"roleName", roleName},
                   {"roleLevel", roleLevel},
                   {"serverId", serverId},
                   {"serverName", serverName}});
}

void SDKEventManager::SetLanguage(Text language) {
    // Only the exact text "en" is changed; "EN", "en-US" or an absent language go out as they
    // came.
    const Value code = language == "en" ? Value("us") : Value(language);
    DorvoDebug::Log("SetLanguage : ", code.text());
    Send("setLanguage", {{"language", code}});
}

void SDKEventManager::CollectGameDownload(Text eventType, Text patchId, Text processState, Text errorCode,
                                          Text errorInfo, Text url, Text extraParams) {
    // CollectionManager is asked for isMainLand at each report, so two reports can differ in it.
    Send("collectGameDownload", {{"eventType", eventType},
                                 {"patchId", patchId},
                                 {"processState", processState},
                                 {"errorCode", errorCode},
                                 {"errorInfo", errorInfo},
                                 {"url", url},
                                 {"extraParams", extraParams},
                                 {"isMainLand", CollectionManager::GetIsMainLand()}});
}

void SDKEventManager::CollectGameStart(Text eventId, Text startUpType, Text errorCode, Text errorInfo, Text url,
                                       Text extraParams) {
    Send("collectGameStart", {{"eventId", eventId},
                              {"startUpType", startUpType},
                              {"errorCode", errorCode},
                              {"errorInfo", errorInfo},
                              {"url", url},
                              {"extraParams", extraParams},
                              {"isMainLand", CollectionManager::GetIsMainLand()}});
}

}  // namespace dorvo::Tolvane
