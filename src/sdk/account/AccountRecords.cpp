#include "sdk/account/AccountRecords.h"

#include "base/JsonObject.h"
#include "core/DorvoDebug.h"
#include "engine/data/Json.h"
#include "engine/object/ClassOf.h"

namespace dorvo::Tolvane {

namespace {

template <class Record>
std::optional<Record> read(const std::string& content, void (*fill)(Record&, const JsonObject&)) {
    try {
        Ref<Dictionary> fields = json::parse(content).as<Dictionary>();
        if (!fields) throw FormatError("the account server's answer isn't a JSON object");
        Record record;
        fill(record, *create<JsonObject>(fields));
        return record;
    } catch (const FormatError& error) {
        DorvoDebug::LogException(error);
        return std::nullopt;
    }
}

/// Takes the code and the message, and answers the result. A refusal may have an empty text in its place.
Ref<JsonObject> unwrap(const JsonObject& reply, std::string& code, std::string& msg) {
    if (reply.keyExist("code")) code = reply.GetString("code");
    msg = reply.GetString("msg");
    return reply.GetDictValue("obj") == Value("") ? create<JsonObject>() : reply.GetJsonObject("obj");
}

}  // namespace

std::optional<SDKConfig> SDKConfig::FromJson(const std::string& content) {
    return read<SDKConfig>(content, [](SDKConfig& config, const JsonObject& reply) {
        config.service_sdk_domain = reply.GetString("service_sdk_domain");
    });
}

std::optional<SDKInitResult> SDKInitResult::FromJson(const std::string& content) {
    return read<SDKInitResult>(content, [](SDKInitResult& result, const JsonObject& reply) {
        Ref<JsonObject> obj = unwrap(reply, result.code, result.msg);
        result.obj.uuid = obj->GetString("uuid");
        result.obj.omCode = obj->GetString("omCode");
        result.obj.time = obj->GetString("time");
        result.obj.currAreaId = obj->GetString("currAreaId");
        for (const Ref<JsonObject>& area : obj->GetListJsonObject("areaList"))
            result.obj.areaList.push_back({area->GetString("id"), area->GetString("name")});
    });
}

std::optional<SDKLoginResult> SDKLoginResult::FromJson(const std::string& content) {
    return read<SDKLoginResult>(content, [](SDKLoginResult& result, const JsonObject& reply) {
        Ref<JsonObject> obj = unwrap(reply, result.code, result.msg);
        result.obj.token = result.obj.pword = obj->GetString("token");
        result.obj.uid = result.obj.userId = obj->GetString("uid");
        result.obj.pp = obj->GetString("pp");
        result.obj.passport = obj->GetString("passport");
        result.obj.pport = obj->GetString("pport");
    });
}

}  // namespace dorvo::Tolvane
