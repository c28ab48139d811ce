/*
 * Builds and reads the "eventData" part of a reply, which holds a code, a message and, on success,
 * perhaps an object.
 */
#include "sdk/ProxyEvent.h"

#include "engine/object/ClassOf.h"

namespace dorvo::Tolvane {

namespace {

Ref<Dictionary> result(const char* code, const std::string& msg) {
    Ref<Dictionary> data = create<Dictionary>();
    data->set("code", code);
    data->set("msg", msg);
    return data;
}

}  // namespace

Ref<JsonObject> ProxyEvent::ResultSuccess(const Ref<JsonObject>& jsonObj, const std::string& msg,
                                          const std::string& objInfo) {
    Ref<Dictionary> data = result(CODE_SUCESS, msg);
    // The text is parsed and its dictionary nested under "obj"; without `objInfo` the key is left
    // out.
    if (!objInfo.empty()) data->set("obj", create<JsonObject>(objInfo)->m_dict);
    jsonObj->set("eventData", data);
    return jsonObj;
}

Ref<JsonObject> ProxyEvent::ResultFailed(const Ref<JsonObject>& jsonObj, const std::string& msg) {
    jsonObj->set("eventData", result(CODE_ERROR, msg));
    return jsonObj;
}

// Looks inside "eventData", where both Result methods put the code, so the reply must have that
// object.
bool ProxyEvent::IsSuccess(const Ref<JsonObject>& jsonObj) {
    return IsSuccess(jsonObj->GetJsonObject("eventData")->GetString("code"));
}

}  // namespace dorvo::Tolvane
