#pragma once
#include <optional>
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

class JsonObject;

/// Who has logged in: the data of "OnLoginSuccessEvent". It holds tokens, so never log it.
class LoginSuccVO : public Object {
public:
    using Text = std::optional<std::string>;
    static void describe(ClassOf<LoginSuccVO>& it);
    LoginSuccVO(Text appCode, Text appKey, Text channelCode, Text serverVersion, Text adCode, Text userId, Text token,
                Text channelUid, Text channelPPort, Text uuId, Text sdkToken, Text sdkUid, Text designatedAccount);
    /// From the result of a login; what that lacks is empty. The last server stays absent.
    explicit LoginSuccVO(const JsonObject& result);

    Text appCode, appKey, channelCode, serverVersion, adCode, userId, token, channelUid, channelPPort, uuId, sdkToken,
        sdkUid, serverId, lastSeverId, lastSeverName, designatedAccount;
};

}  // namespace dorvo
