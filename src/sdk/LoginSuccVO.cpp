/*
 * Holds the identity that a login yields, as optional texts that can be absent as well as empty.
 * The JSON constructor reads the fields by key and hands them to the long constructor, then adds
 * the server. describe makes the same fields available by name.
 */
#include "sdk/LoginSuccVO.h"

#include "base/JsonObject.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

// All thirteen parameters have the same type, so the compiler doesn't notice two that are swapped.
// Keep the order in step with the delegating constructor below.
LoginSuccVO::LoginSuccVO(Text appCode, Text appKey, Text channelCode, Text serverVersion, Text adCode, Text userId,
                         Text token, Text channelUid, Text channelPPort, Text uuId, Text sdkToken, Text sdkUid,
                         Text designatedAccount)
    : appCode(appCode),
      appKey(appKey),
      channelCode(channelCode),
      serverVersion(serverVersion),
      adCode(adCode),
      userId(userId),
      token(token),
      channelUid(channelUid),
      channelPPort(channelPPort),
      uuId(uuId),
      sdkToken(sdkToken),
      sdkUid(sdkUid),
      designatedAccount(designatedAccount) {}

// The keys are those of the login result. One differs from its field: "uuid" in lower case fills
// uuId.
LoginSuccVO::LoginSuccVO(const JsonObject& result)
    : LoginSuccVO(result.GetString("appCode"), result.GetString("appKey"), result.GetString("channelCode"),
                  result.GetString("serverVersion"), result.GetString("adCode"), result.GetString("userId"),
                  result.GetString("token"), result.GetString("channelUid"), result.GetString("channelPPort"),
                  result.GetString("uuid"), result.GetString("sdkToken"), result.GetString("sdkUid"),
                  result.GetString("designatedAccount")) {
    // Set in the body because the long constructor has no parameter for it, and a delegating
    // constructor can't initialise members itself. Objects made through the long constructor start
    // without a serverId.
    serverId = result.GetString("serverId");
}

void LoginSuccVO::describe(ClassOf<LoginSuccVO>& it) {
    it.extends<Object>();
    // One Text for each of the thirteen parameters, so a change to the constructor's signature has
    // to be repeated here.
    it.constructor<Text, Text, Text, Text, Text, Text, Text, Text, Text, Text, Text, Text, Text>();
    it.property("appCode", &LoginSuccVO::appCode);
    it.property("appKey", &LoginSuccVO::appKey);
    it.property("channelCode", &LoginSuccVO::channelCode);
    it.property("serverVersion", &LoginSuccVO::serverVersion);
    it.property("adCode", &LoginSuccVO::adCode);
    it.property("userId", &LoginSuccVO::userId);
    it.property("token", &LoginSuccVO::token);
    it.property("channelUid", &LoginSuccVO::channelUid);
    it.property("channelPPort", &LoginSuccVO::channelPPort);
    it.property("uuId", &LoginSuccVO::uuId);
    it.property("sdkToken", &LoginSuccVO::sdkToken);
    it.property("sdkUid", &LoginSuccVO::sdkUid);
    it.property("serverId", &LoginSuccVO::serverId);
    it.property("lastSeverId", &LoginSuccVO::lastSeverId);
    it.property("lastSeverName", &LoginSuccVO::lastSeverName);
    it.property("designatedAccount", &LoginSuccVO::designatedAccount);
}
DORVO_CLASS(LoginSuccVO);

}  // namespace dorvo
