#include "sdk/account/SDKProxyManager2.h"

#include "engine/data/Json.h"
#include "engine/object/ClassOf.h"

namespace dorvo::Tolvane {

namespace {

void deliver(const std::string& eventName, const std::string& code, const std::string& msg,
             const Ref<Dictionary>& obj) {
    Ref<Dictionary> data = json::object({{"code", code}, {"msg", msg}, {"obj", obj}});
    SDKProxyManager2::OnMsgFromSDKProxy(json::write(json::object({{"eventName", eventName}, {"eventData", data}})));
}

}  // namespace

void SDKProxyManager2::Receive(const std::string& eventName, const SDKCommonResult& eventData) {
    const SDKCommonResultObj& obj = eventData.obj;
    deliver(eventName, eventData.code, eventData.msg,
            json::object({{"totalSize", obj.totalSize},
                          {"currentSize", obj.currentSize},
                          {"speed", obj.speed},
                          {"percent", obj.percent},
                          {"msg", obj.msg},
                          {"status", obj.status},
                          {"code", obj.code},
                          {"neverNotify", obj.neverNotify}}));
}

void SDKProxyManager2::Receive(const std::string& eventName, const SDKLoginResultObject& eventData) {
    const SDKLoginObject& obj = eventData.obj;
    deliver(eventName, eventData.code, eventData.msg,
            json::object({{"token", obj.token},
                          {"pp", obj.pp},
                          {"uid", obj.uid},
                          {"passport", obj.passport},
                          {"pport", obj.pport},
                          {"pword", obj.pword},
                          {"userId", obj.userId}}));
}

void SDKProxyManager2::OnMsgFromSDKProxy(const std::string& reply) {
    const auto listeners = onMsgFromSDKProxy;  // one may add another
    for (auto& listener : listeners) listener(reply);
}

}  // namespace dorvo::Tolvane
