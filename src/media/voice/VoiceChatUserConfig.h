#pragma once
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

/// Who talks in the voice chat. The scripts know it; the framework only keeps it.
class VoiceChatUserConfig {
public:
    /// Starts the service for this user.
    static void Init(const std::string& appId, const std::string& openId, const Bytes& authBuffer);
    static const std::string& GetOpenID() { return m_OpenId; }
    static const Bytes& GetAuthBuffer() { return m_AuthBuffer; }

private:
    static inline std::string m_OpenId;
    static inline Bytes m_AuthBuffer;
};

}  // namespace dorvo
