#include "engine/platform/NativeSide.h"

#include <map>

#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/SettingsFile.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Application.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/time/Routine.h"

namespace dorvo {
namespace {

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

std::string textOf(const Value& value) { return value.isText() ? value.text() : json::write(value); }

/// None for a text that is no JSON object.
Ref<Dictionary> objectIn(const std::string& text) {
    try {
        return json::parse(text).as<Dictionary>();
    } catch (const FormatError&) {
        return nullptr;
    }
}

bool isService(const std::string& name) { return name == "voice" || name == "movie"; }

/// What goes to an operation of the receiver.
struct Message {
    std::string operation, text;
};

Message messageOf(const std::string& eventName, const Value& part) {
    if (Ref<Dictionary> own = part.as<Dictionary>(); own && own->find("operation"))
        return {textOf(own->get("operation")), own->find("text") ? textOf(own->get("text")) : ""};
    return {"proxyToGame", "{\"eventName\":" + json::write(eventName) + ",\"eventData\":" + json::write(part) + "}"};
}

/// What the phone answers. It lasts as long as the program, so it holds no objects.
struct Phone {
    bool isAvailable = true;
    std::map<std::string, std::string> values;
    std::map<std::string, Value> activity;
    std::map<std::string, std::vector<Message>> replies;
    std::map<std::string, std::string> services;  // as JSON

    /// Entry by entry, so that a file names only what it wants otherwise, and gives each reply whole.
    void take(const Dictionary& said) {
        isAvailable = said.get("available").flag(isAvailable);
        if (Ref<Dictionary> part = said.get("values").as<Dictionary>())
            for (auto& [name, value] : part->entries) values[name.text()] = textOf(value);
        if (Ref<Dictionary> part = said.get("activity").as<Dictionary>())
            for (auto& [name, value] : part->entries)
                activity[name.text()] = value.isNumber() ? Value(value.int64()) : Value(textOf(value));
        if (Ref<Dictionary> part = said.get("replies").as<Dictionary>())
            for (auto& [name, value] : part->entries) takeReply(name.text(), value);
        for (auto& [name, part] : said.entries)
            if (isService(name.text())) services[name.text()] = json::write(part);
    }
    void takeReply(const std::string& eventName, const Value& reply) {
        std::vector<Message>& messages = replies[eventName];
        messages.clear();
        Ref<List> parts = reply.as<List>();
        for (const Value& part : parts ? parts->items : std::vector{reply})
            messages.push_back(messageOf(eventName, part));
    }
};

Phone& phone() {
    static Phone one = [] {
        Phone made;
        made.take(*json::parse(friendly).as<Dictionary>());
        made.values["DeviceID"] = DeviceFacts::get("deviceUniqueIdentifier");
        made.values["SDAvailableSize"] = Platform::isAndroid() ? "32" : "34359738368";  // in GB on Android
        made.activity["model"] = made.values["DeviceModel"] = DeviceFacts::get("deviceModel");
        made.activity["version"] = made.values["SystemVersion"] = DeviceFacts::get("operatingSystem");
        return made;
    }();
    return one;
}

/// What the game has left on the device: texts by name, in a file of their own, so that they survive whoever empties
/// the app's data.
SettingsFile& storage() {
    static SettingsFile file("device.json");
    return file;
}
void keep(const std::string& key, const std::string& value) {
    storage().set(key, value);
    storage().save();
}

std::string& receiver() {
    static std::string name = "sdk";
    return name;
}

/// The native side answers when the call that asked is long over.
Routine deliver(std::vector<Message> replies) {
    for (auto& [operation, text] : replies) {
        co_await nextFrame();
        if (Ref<SceneObject> object = SceneObject::find(receiver()))
            object->send(operation, {text});
        else
            log::warning("nobody hears the native side's " + operation);
    }
}

void checkParts(const Dictionary& said) {
    for (auto& [key, value] : said.entries) {
        const std::string& name = key.text();
        bool isPart =
            name == "device" || name == "values" || name == "activity" || name == "replies" || isService(name);
        if (!isPart && name != "available") throw Error("'" + name + "' means nothing");
        if (isPart ? !value.as<Dictionary>() : value.kind() != Value::Kind::flag)
            throw Error("'" + name + "' is of the wrong kind");
    }
}

}  // namespace

void NativeSide::load(const std::string& file) {
    std::string content = Files::readText(file);
    try {
        Ref<Dictionary> said = json::parse(content).as<Dictionary>();
        if (!said) throw Error("not an object");
        checkParts(*said);
        if (Ref<Dictionary> device = said->get("device").as<Dictionary>())
            for (auto& [name, value] : device->entries) DeviceFacts::set(name.text(), textOf(value));
        phone().take(*said);
    } catch (const std::exception& error) {
        throw Error(file + ": " + error.what());
    }
}

Ref<Dictionary> NativeSide::toldOf(const std::string& service) {
    auto told = phone().services.find(service);
    return told == phone().services.end() ? create<Dictionary>() : objectIn(told->second);
}

bool NativeSide::start() { return phone().isAvailable; }
void NativeSide::stop() {}

std::string NativeSide::get(const std::string& key, const std::string&) {
    if (key == "GameInfo" && storage().get(key).isText()) return storage().get(key).text();
    if (auto found = phone().values.find(key); found != phone().values.end()) return found->second;
    return key == "VersionName" ? Application::version() : "";
}

void NativeSide::set(const std::string& key, const std::string& value) {
    log::information("native side: " + key + " is set");  // some values are secret
    phone().values[key] = value;
}

void NativeSide::send(const std::string& command) {
    Ref<Dictionary> read = objectIn(command);
    if (!read || !read->find("eventName")) return log::warning("native side: a command without a name");
    std::string name = textOf(read->get("eventName"));
    log::information("native side: " + name);
    Ref<Dictionary> data = read->get("eventData").as<Dictionary>();
    if (name == "saveGameInfo" && data && data->find("info")) keep("GameInfo", textOf(data->get("info")));
    if (auto reply = phone().replies.find(name); reply != phone().replies.end())
        RoutineQueue::start(deliver(reply->second));
}

Value NativeSide::callActivity(const std::string& method, const std::vector<std::string>& arguments) {
    std::string first = arguments.empty() ? "" : arguments[0];
    if (method == "proxySetCallbackSceneObjectName") return receiver() = first, Value();
    if (method == "setLocalStorage" && arguments.size() == 2) return keep("local." + first, arguments[1]), Value();
    if (method == "getLocalStorage") return storage().get("local." + first).toText();
    if (method == "GetpersistentDataPath" || method == "GetSdcardPath") return Folders::persistentData();
    log::information("native side: " + method);
    if (method == "copyToClip") {
        Application::setClipboard(first);
        RoutineQueue::start(deliver({{"nativeCodeToGame", "copyToClip"}}));
        return {};
    }
    if (method == "doExit") return World::quit(), Value();
    auto found = phone().activity.find(method);
    return found == phone().activity.end() ? Value() : found->second;
}

}  // namespace dorvo
