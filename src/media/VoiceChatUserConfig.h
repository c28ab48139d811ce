#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// Who talks in the voice chat.
class VoiceChatUserConfig {
public:
    static void Init(const std::string& appId, const std::string& openId, const Bytes& authBuffer) {
        log::notBuiltYet("VoiceChatUserConfig::Init");
    }
};

}  // namespace dorvo
