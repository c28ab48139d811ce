/*
 * Keeps the voice chat's user for later readers and starts the service, storing the user first so
 * that the id stands whatever the service answers.
 */
#include "media/voice/VoiceChatUserConfig.h"

#include "core/DorvoDebug.h"
#include "engine/platform/services/VoiceService.h"

namespace dorvo {

void VoiceChatUserConfig::Init(const std::string& appId, const std::string& openId, const Bytes& authBuffer) {
    DorvoDebug::Log("voice chat starts", appId, openId);
    m_OpenId = openId;
    m_AuthBuffer = authBuffer;
    const Value result = VoiceService::current().call("init", {appId, openId});
    DorvoDebug::Log("Init1", result);
}

}  // namespace dorvo
