#pragma once
#include <functional>
#include <string>
#include <vector>

#include "sdk/account/AccountRecords.h"

namespace dorvo::Tolvane {

/// Where the account service's outcomes go, each written as a reply of the native SDK. The game doesn't listen here;
/// whoever watches a test build may. There is no native side behind it, so it takes no commands and has no values.
class SDKProxyManager2 {
public:
    static void Receive(const std::string& eventName, const SDKCommonResult& eventData);
    static void Receive(const std::string& eventName, const SDKLoginResultObject& eventData);
    static void OnMsgFromSDKProxy(const std::string& reply);

    static void Initialize() {}
    static void Deinitialize() { onMsgFromSDKProxy.clear(); }
    static void FinalizeHandler() {}
    static void Send(const std::string& command) {}
    static void Set(const std::string& key, const std::string& value) {}
    static std::string Get(const std::string& key) { return ""; }

    /// Replies hold credentials: never log them unmasked.
    static inline std::vector<std::function<void(const std::string& reply)>> onMsgFromSDKProxy;
};

}  // namespace dorvo::Tolvane
