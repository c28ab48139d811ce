#pragma once
#include <string>

#include "engine/platform/services/VoiceService.h"

namespace dorvo {

/// Tells the scripts what the voice service has noticed: each notice is an app event whose data are its fields, joined
/// by "|". The log gets the same, but of what a player has said only the length.
class VoiceNotices {
public:
    /// The service doesn't say of which room and user it speaks. An unknown notice is passed over.
    static void announce(const VoiceService::Notice& notice, const std::string& roomId, const std::string& openId);
};

}  // namespace dorvo
