#pragma once
#include <optional>
#include <string>
#include <vector>

namespace dorvo::Tolvane {

// What the account service's servers answer. `FromJson` logs what can't be read, and answers none; a field that the
// text lacks keeps its first value.

struct SDKConfig {
    static std::optional<SDKConfig> FromJson(const std::string& content);
    std::string service_sdk_domain;  // of the account server
};

struct AreaInfo {
    std::string id, name;
};

struct AreaData {
    std::string currAreaId;
    std::vector<AreaInfo> areaList;
};

struct SDKInitResultObj : AreaData {
    std::string uuid, omCode, time;
};

struct SDKInitResult {
    static std::optional<SDKInitResult> FromJson(const std::string& content);
    std::string code = "0", msg;
    SDKInitResultObj obj;
};

struct SDKLoginObject {
    std::string token, pp, uid, passport, pport, pword, userId;
};

struct SDKLoginResult {
    /// The token is the result's `pword` too, and the `uid` its `userId`.
    static std::optional<SDKLoginResult> FromJson(const std::string& content);
    std::string code = "0", msg;
    SDKLoginObject obj;
};

/// Who the game is to the account server.
struct SDKParam {
    std::string channelCode, appID, appKey, platformFlag, ADCode;
};

// The service's outcomes, in the form of the native SDK's replies.

struct SDKCommonResultObj {
    std::string totalSize, currentSize, speed, percent, msg, status, code, neverNotify;
};

struct SDKCommonResult {
    std::string code, msg;
    SDKCommonResultObj obj;
};

struct SDKLoginResultObject {
    std::string code, msg;
    SDKLoginObject obj;
};

}  // namespace dorvo::Tolvane
