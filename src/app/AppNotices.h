#pragma once
#include <cstdint>
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

/// What the photo tool, the SDK and the voice chat tell the scripts, each as an app event.
class AppNotices {
public:
    static void uploadIcon(const std::string& path);
    static void uploadIconServerSucceed(const Value& answer);
    static void uploadIconServerError(const Value& code);
    static void choiceUploadIconError();
    static void gcloidVoiceJoinRoom(const Value& message);
    static void gcloidVoiceQuitRoom(const Value& message);
    static void gcloidVoiceChangeRoom(const Value& message);
    static void gcloidVoiceMemberVoice(const Value& members, std::int32_t count);
};

}  // namespace dorvo
