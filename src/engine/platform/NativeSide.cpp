#include "engine/platform/NativeSide.h"

#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/platform/Application.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/time/Routine.h"

namespace dorvo {
namespace {

using Json = nlohmann::ordered_json;

// What a friendly phone answers.
constexpr std::string_view friendly = R"({
  "available": true,
  "values": {
    "ChannelCode": "dorvo", "ChannelVersion": "1.0.0", "AdCode": "0", "ProjectId": "1", "VersionCode": "1",
    "HasRequisiteSelfPermissions": "0", "HasSelfPermissions": "0", "IsEmulator": "false", "BatteryLevel": "100",
    "DeviceLanguage": "en", "DeviceMac": "02:00:00:00:00:00"
  },
  "activity": {
    "getMacAddress": "02:00:00:00:00:00", "brand": "dorvo", "GetNetIp": "127.0.0.1", "getNetWorkType": 4,
    "getAvailableInternalMemorySize": 32768, "getTotalInternalMemorySize": 65536,
    "getAvailableExternalMemorySize": 32768, "getTotalExternalMemorySize": 65536
  },
  "replies": {
    "doInit": { "code": "100", "msg": "", "obj": { "omCode": "" } },
    "doCheckRequisitePermissions": { "code": "100", "msg": "", "obj": { "nerverNotify": "0" } },
    "doCheckObb": { "code": "100", "msg": "", "obj": {
      "totalSize": "0", "currentSize": "0", "speed": "0", "percent": "100", "status": "0", "code": "0" } },
    "doReqATTPermissions": { "code": "100", "msg": "", "obj": { "code": "0" } },
    "doLogin": { "code": "100", "msg": "", "obj": { "userId": "1", "token": "1", "channelUid": "1", "sdkUid": "1" } },
    "doLogout": { "code": "100", "msg": "" },
    "doExit": { "code": "100", "msg": "" }
  }
})";

Json& script() {
    static Json all = [] {
        Json made = Json::parse(friendly);
        const std::string& model = DeviceFacts::get("deviceModel");
        made["values"].update({{"VersionName", Application::version()},
                               {"DeviceID", DeviceFacts::get("deviceUniqueIdentifier")},
                               {"DeviceModel", model},
                               {"SystemVersion", DeviceFacts::get("operatingSystem")},
                               {"SDAvailableSize", Platform::isAndroid() ? "32" : "34359738368"}});  // in GB on Android
        made["activity"].update({{"model", model}, {"version", DeviceFacts::get("operatingSystem")}});
        return made;
    }();
    return all;
}

/// Bad UTF-8 doesn't stop it.
std::string written(const Json& value) { return value.dump(-1, ' ', false, Json::error_handler_t::replace); }

/// What the game has left on the device: texts by name, in a file of their own, so that they survive whoever empties the
/// app's data.
Json& storage() {
    static Json all = [] {
        std::ifstream stream(Folders::settings() + "/device.json");
        Json kept = Json::parse(stream, nullptr, false);
        return kept.is_object() ? kept : Json::object();
    }();
    return all;
}
void keep(const std::string& key, const Json& value) {
    storage()[key] = value;
    if (!Folders::settings().empty()) Files::write(Folders::settings() + "/device.json", written(storage()));
}

std::string textOf(const Json& value) { return value.is_string() ? value.get<std::string>() : written(value); }

std::string& receiver() {
    static std::string name = "sdk";
    return name;
}

/// The native side answers when the call that asked is long over.
Routine deliver(std::vector<std::pair<std::string, std::string>> replies) {
    for (auto& [operation, text] : replies) {
        co_await nextFrame();
        if (Ref<SceneObject> object = SceneObject::find(receiver())) object->send(operation, {text});
        else log::warning("nobody hears the native side's " + operation);
    }
}

void reply(const std::string& eventName) {
    const Json& replies = script()["replies"];
    auto found = replies.find(eventName);
    if (found == replies.end()) return;
    std::vector<std::pair<std::string, std::string>> messages;
    for (const Json& part : found->is_array() ? *found : Json::array({*found})) {
        if (part.contains("operation")) messages.emplace_back(textOf(part["operation"]), textOf(part.value("text", Json(""))));
        else messages.emplace_back("proxyToGame", Json{{"eventName", eventName}, {"eventData", part}}.dump());
    }
    RoutineQueue::start(deliver(std::move(messages)));
}

}  // namespace

void NativeSide::load(const std::string& file) {
    std::ifstream stream(file);
    if (!stream) throw Error("can't read " + file);
    try {
        Json read = Json::parse(stream);
        if (!read.is_object()) throw Error("not an object");
        for (auto& [name, value] : read.items()) {
            bool isPart = name == "device" || name == "values" || name == "activity" || name == "replies";
            if (!isPart && name != "available") throw Error("'" + name + "' means nothing");
            if (isPart ? !value.is_object() : !value.is_boolean()) throw Error("'" + name + "' is of the wrong kind");
        }
        if (auto device = read.find("device"); device != read.end())
            for (auto& [name, value] : device->items()) DeviceFacts::set(name, textOf(value));
        // Part by part, so that a file names only what it wants otherwise, and gives each reply whole.
        for (auto& [name, value] : read.items()) {
            if (value.is_object()) script()[name].update(value);
            else script()[name] = value;
        }
    } catch (const std::exception& error) {
        throw Error(file + ": " + error.what());
    }
}

bool NativeSide::start() { return script()["available"].get<bool>(); }
void NativeSide::stop() {}

std::string NativeSide::get(const std::string& key, const std::string&) {
    if (key == "GameInfo" && storage().contains(key)) return textOf(storage()[key]);
    const Json& values = script()["values"];
    auto found = values.find(key);
    return found == values.end() ? "" : textOf(*found);
}

void NativeSide::set(const std::string& key, const std::string& value) {
    log::information("native side: " + key + " is set");  // some values are secret
    script()["values"][key] = value;
}

void NativeSide::send(const std::string& command) {
    Json read = Json::parse(command, nullptr, false);
    if (!read.is_object() || !read.contains("eventName")) return log::warning("native side: a command without a name");
    std::string name = textOf(read["eventName"]);
    log::information("native side: " + name);
    const Json& data = read["eventData"];
    if (name == "saveGameInfo" && data.is_object() && data.contains("info")) keep("GameInfo", data["info"]);
    reply(name);
}

Value NativeSide::callActivity(const std::string& method, const std::vector<std::string>& arguments) {
    std::string first = arguments.empty() ? "" : arguments[0];
    if (method == "proxySetCallbackSceneObjectName") return receiver() = first, Value();
    if (method == "setLocalStorage" && arguments.size() == 2) return keep("local." + first, arguments[1]), Value();
    if (method == "getLocalStorage") return textOf(storage().value("local." + first, Json("")));
    if (method == "GetpersistentDataPath" || method == "GetSdcardPath") return Folders::persistentData();
    log::information("native side: " + method);
    if (method == "copyToClip") {
        Application::setClipboard(first);
        RoutineQueue::start(deliver({{"nativeCodeToGame", "copyToClip"}}));
        return {};
    }
    if (method == "doExit") return World::quit(), Value();
    const Json& answers = script()["activity"];
    auto found = answers.find(method);
    if (found == answers.end()) return {};
    return found->is_number() ? Value(found->get<std::int64_t>()) : Value(textOf(*found));
}

}  // namespace dorvo
