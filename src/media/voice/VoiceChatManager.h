#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// The scripts' way to the `VoiceService`; they get it from the main component's `createVoiceChat`.
///
/// Most of its operations only call one of the service's, log the answer and pass it on: they are the tables in
/// its source. It polls in every frame, and `VoiceNotices` makes app events of what it learns.
class VoiceChatManager : public DorvoBehaviour {
public:
    static void describe(ClassOf<VoiceChatManager>& it);

    // Rooms. Their type is a number as a text: 1 fluent, 2 standard, 3 high quality. Anything else fails.
    std::int32_t JoinRoomBtn_Click(const std::string& roomId, const std::string& roomType, const Bytes& authBuffer);
    /// With the speaker on and the microphone off. -1 in the place of any error.
    std::int32_t AudienceJoin_Click(const std::string& roomId, const std::string& roomType, const Bytes& authBuffer);
    /// The same with both on.
    std::int32_t AnchorJoin_Click(const std::string& roomId, const std::string& roomType, const Bytes& authBuffer);
    std::int32_t ChangeRoomType(const std::string& roomType);
    /// What lets a user into a room, for whoever has the app's key.
    static Bytes makeAuthBuffer(const std::string& appId, const std::string& roomId, const std::string& openId,
                                const std::string& key);

    std::int32_t OpenMicBtn_Click();
    std::int32_t CloseMicBtn_Click();
    std::int32_t OpenSpeakerBtn_Click();
    std::int32_t CloseSpeakerBtn_Click();

    void SetLogLevel(std::int32_t written, std::int32_t printed);
    void SetLogPath(const std::string& folder);
    void PrintLog(const std::string& text) { DorvoDebug::Log(text); }
    std::int32_t unInit();

    void onStart() override;
    void onUpdate() override;
    void onAppPause(bool paused) override;

protected:
    /// Also ends the service.
    void onEnd() override;

private:
    std::int32_t join(bool speaks, const std::string& roomId, const std::string& roomType, const Bytes& authBuffer);
    void endService();

    std::string m_OpenId;
    std::string m_RoomID;       // that was last asked for
    bool isListening_ = false;  // it is the one that hears the service

    static inline bool bIsStart = false;  // somebody does
};

}  // namespace dorvo
