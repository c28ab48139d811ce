/*
 * Turns each call into an app event with a name and up to two values, which DorvoBehaviour sends
 * on. Listeners know the events by these strings, so the uneven spelling has to stay.
 */
#include "app/AppNotices.h"

#include "core/DorvoBehaviour.h"

namespace dorvo {
namespace {

// A value that is left out travels as an empty one.
void send(const char* name, const Value& data = {}, const Value& data2 = {}) {
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(name, data, data2));
}

}  // namespace

void AppNotices::uploadIcon(const std::string& path) { send("OnUploadIconEvent", path); }
void AppNotices::uploadIconServerSucceed(const Value& answer) { send("uploadIconServerSucceedEvent", answer); }
void AppNotices::uploadIconServerError(const Value& code) { send("uploadIconServerErrorEvent", code); }
void AppNotices::choiceUploadIconError() { send("choiceUploadIconErrorEvent"); }
void AppNotices::gcloidVoiceJoinRoom(const Value& message) { send("OnJoinRoomComplete", message); }
void AppNotices::gcloidVoiceQuitRoom(const Value& message) { send("OnQuitRoomComplete", message); }
void AppNotices::gcloidVoiceChangeRoom(const Value& message) { send("OnChangeRoomComplete", message); }
// The one notice that fills the second value, with the count beside the members.
void AppNotices::gcloidVoiceMemberVoice(const Value& members, std::int32_t count) {
    send("OnMemberVoice", members, count);
}

}  // namespace dorvo
