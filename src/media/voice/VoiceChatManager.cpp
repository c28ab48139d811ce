/*
 * Turns script operations into named calls on VoiceService, logs the answers and hands them back.
 * Operations that need state or a fixed order, such as joining a room, are written out as methods;
 * the rest are table rows, from which templates make one forwarding function each. In the other
 * direction, one started instance polls the service in every frame and gives what it finds to
 * VoiceNotices, along with the room and user it remembers. The static bIsStart lets a single
 * instance listen at a time. Ending that instance, or the app's own, shuts the service down.
 */
#include "media/voice/VoiceChatManager.h"

#include <algorithm>
#include <type_traits>
#include <utility>

#include "app/GameMain.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/platform/services/VoiceService.h"
#include "media/voice/VoiceChatUserConfig.h"
#include "media/voice/VoiceNotices.h"

namespace dorvo {
namespace {

/// Only the answer goes to the log: among the arguments are the users' credentials.
template <class Answer = std::int32_t>
Answer ask(const char* label, const char* operation, const Arguments& arguments = {}) {
    // An exception from the call leaves before the log line is written, so a failed operation
    // shows no answer in the log.
    const Value given = VoiceService::current().call(operation, arguments);
    Answer answer;
    // The branch is chosen at compile time. An Answer that is neither bool nor text is read as 64
    // bits and narrowed, which is also the way of the unsigned milliseconds in the effects table.
    if constexpr (std::is_same_v<Answer, bool>)
        answer = given.flag();
    else if constexpr (std::is_same_v<Answer, std::string>)
        answer = given.text();
    else
        answer = static_cast<Answer>(given.int64());
    // The label brings its own colon, or none: "GetMicVolume:" with the answer 80 logs
    // "GetMicVolume:80", while "GetMicState" with 1 logs "GetMicState1".
    DorvoDebug::Log(label + Value(answer).toText());
    return answer;
}

// Scripts hand over numbers as texts. "2" becomes 2, and a text that doesn't convert throws an
// ArgumentError that names the argument through `what`.
std::int32_t numberIn(const std::string& text, const char* what) {
    if (std::optional<std::int32_t> number = text::to<std::int32_t>(text)) return *number;
    throw ArgumentError(std::string(what) + " must be a number, not '" + text + "'");
}

}  // namespace

// Rooms ---------------------------------------------------------------------------------------------------------------

std::int32_t VoiceChatManager::JoinRoomBtn_Click(const std::string& roomId, const std::string& roomType,
                                                 const Bytes& authBuffer) {
    // The type is converted before anything is stored, so a bad one throws and leaves m_RoomID as
    // it was.
    const std::int32_t type = numberIn(roomType, "a room type");
    // Kept before the service is asked, because onUpdate passes this id along with the notices. It
    // stays even when the service answers with an error.
    m_RoomID = roomId;
    return ask("JoinRoomBtn_Click:", "enterRoom", {roomId, type, authBuffer});
}

// Shares join with AnchorJoin_Click; the flag for the microphone is the only difference in what
// they ask of it.
std::int32_t VoiceChatManager::AudienceJoin_Click(const std::string& roomId, const std::string& roomType,
                                                  const Bytes& authBuffer) {
    DorvoDebug::Log("AudienceJoin Btn Click", roomId, roomType);
    const std::int32_t result = join(false, roomId, roomType, authBuffer);
    DorvoDebug::Log("AudienceJoin ret=" + std::to_string(result));
    return result;
}

std::int32_t VoiceChatManager::AnchorJoin_Click(const std::string& roomId, const std::string& roomType,
                                                const Bytes& authBuffer) {
    DorvoDebug::Log("AnchorJoin_Click Btn Click", roomId, roomType);
    const std::int32_t result = join(true, roomId, roomType, authBuffer);
    DorvoDebug::Log("AnchorJoin ret=" + std::to_string(result));
    return result;
}

// The devices are set before the room is entered, so the user arrives with the microphone already
// in the wanted state. Only the answer to entering is returned; those of the microphone and
// speaker are just logged.
std::int32_t VoiceChatManager::join(bool speaks, const std::string& roomId, const std::string& roomType,
                                    const Bytes& authBuffer) {
    try {
        speaks ? OpenMicBtn_Click() : CloseMicBtn_Click();
        OpenSpeakerBtn_Click();
        return JoinRoomBtn_Click(roomId, roomType, authBuffer);
    } catch (const std::exception&) {
        // Turns an exception from any of the three steps into an answer, so scripts get a number
        // here, where a direct JoinRoomBtn_Click would throw.
        return -1;
    }
}

// Asks for the change and returns at once with the service's answer. The outcome comes later as a
// notice, and m_RoomID isn't touched.
std::int32_t VoiceChatManager::ChangeRoomType(const std::string& roomType) {
    return ask("ChangeRoomType:", "room.changeType", {numberIn(roomType, "a room type")});
}

// Calls the service directly instead of through ask, so neither the key nor the finished buffer is
// logged here.
Bytes VoiceChatManager::makeAuthBuffer(const std::string& appId, const std::string& roomId, const std::string& openId,
                                       const std::string& key) {
    return VoiceService::current().call("makeAuthBuffer", {numberIn(appId, "an app id"), roomId, openId, key}).bytes();
}

// On and off are one operation of the service with a flag, for the microphone as for the speaker
// below.
std::int32_t VoiceChatManager::OpenMicBtn_Click() { return ask("OpenMicBtn_Click", "audio.enableMic", {true}); }
std::int32_t VoiceChatManager::CloseMicBtn_Click() { return ask("CloseMicBtn_Click", "audio.enableMic", {false}); }
std::int32_t VoiceChatManager::OpenSpeakerBtn_Click() {
    return ask("OpenSpeakerBtn_Click", "audio.enableSpeaker", {true});
}
std::int32_t VoiceChatManager::CloseSpeakerBtn_Click() {
    return ask("CloseSpeakerBtn_Click", "audio.enableSpeaker", {false});
}

// The service as a whole ----------------------------------------------------------------------------------------------

void VoiceChatManager::SetLogLevel(std::int32_t written, std::int32_t printed) {
    // Logged after the call, so the line appears only when the service took the levels: 2 and 3
    // give "SetLogLevel:2|3".
    VoiceService::current().call("setLogLevels", {written, printed});
    DorvoDebug::Log("SetLogLevel:" + std::to_string(written) + "|" + std::to_string(printed));
}

void VoiceChatManager::SetLogPath(const std::string& folder) {
    VoiceService::current().call("setLogFolder", {folder});
    DorvoDebug::Log("SetLogPath:" + folder);
}

// Only ends the service. isListening_ and bIsStart keep their values; endService is what resets
// them first.
std::int32_t VoiceChatManager::unInit() { return ask("unInit:", "uninit"); }

void VoiceChatManager::onStart() {
    DorvoBehaviour::onStart();
    // The base's start may already have ended this object, and an ended one must not claim
    // bIsStart.
    if (hasEnded()) return;
    trace("VoiceChatManager start");
    // A copy taken once, so VoiceChatUserConfig::Init has to run before this for the notices to
    // carry the user's id. A later Init doesn't change it here.
    m_OpenId = VoiceChatUserConfig::GetOpenID();
    DorvoDebug::Log("VoiceChatManager start for", m_OpenId);
    // Reads the old value and claims the flag in one step. The first instance finds false and goes
    // on to listen; a second finds true, returns, and never polls, so it can't take notices away
    // from the first.
    if (std::exchange(bIsStart, true)) return;
    DorvoDebug::Log("VoiceChatManager adds its callbacks");
    isListening_ = true;
}

void VoiceChatManager::onUpdate() {
    if (!isListening_) return;
    // The batch is collected completely before any notice is announced, so listeners run outside
    // the poll and may call the service themselves.
    std::vector<VoiceService::Notice> notices;
    try {
        notices = VoiceService::current().poll();
    } catch (const std::exception&) {
        return;  // it is asked again in the next frame
    }
    for (const VoiceService::Notice& notice : notices)
        if (isListening_) VoiceNotices::announce(notice, m_RoomID, m_OpenId);  // a listener may end the chat
}

// Doesn't look at isListening_: whichever instance is told of the pause passes it on, and scripts
// can call it as well.
void VoiceChatManager::onAppPause(bool paused) {
    log::information("Voice onAppPause " + Value(paused).toText());
    VoiceService::current().call(paused ? "pause" : "resume", {});
}

void VoiceChatManager::onEnd() {
    trace("VoiceChatManager destroy");
    const Ref<GameMain>& main = GameMain::Instance();
    // behind() gives the object that the panel's reference stands for; comparing it with this
    // tells the app's own instance from one that was made elsewhere. GameMain may be missing,
    // hence the check of main first.
    const bool isTheApps = main && main->panels.voiceChat.behind() == this;
    // Cleared before the service ends, so that nobody reaches this object through the panel while
    // it goes down.
    if (isTheApps) main->panels.voiceChat = nullptr;
    // The app's one has the service running from before its first frame.
    if (isListening_ || isTheApps) endService();
    DorvoBehaviour::onEnd();
}

// Goes from the inside out: stop listening, close the devices, then uninit the service, which has
// to be running for the calls before it.
void VoiceChatManager::endService() {
    // Only the listener gives bIsStart back, so that the next instance to start can claim it. The
    // app's instance can come here without listening, and then the flag may belong to another one
    // and stays. Clearing isListening_ also stops the loop in onUpdate if a listener brought us
    // here.
    if (std::exchange(isListening_, false)) bIsStart = false;
    // The devices are closed only while the user is in a room; otherwise the service is ended
    // straight away.
    if (ask<bool>("IsRoomEntered:", "isRoomEntered")) {
        CloseMicBtn_Click();
        CloseSpeakerBtn_Click();
    }
    DorvoDebug::Log("VoiceChatManager removes its callbacks");
    unInit();
}

// What is only passed on ----------------------------------------------------------------------------------------------

namespace {

/// A text as the argument of a template.
template <std::size_t size>
struct Word {
    // The constructor is implicit and constexpr, so a literal can stand directly in a template's
    // argument list. The size counts the closing zero, which is copied too, so `letters` can be
    // used as a C string.
    constexpr Word(const char (&text)[size]) { std::copy_n(text, size, letters); }
    char letters[size];
};

// Wraps a single value. A vector of std::uint8_t also comes here, because the overload below
// excludes it, and so travels as one block of bytes and not as a list of numbers.
template <class T>
Value argument(const T& value) {
    return value;
}
template <class T>
    requires(!std::is_same_v<T, std::uint8_t>)
Value argument(const std::vector<T>& values) {
    // Each element becomes a Value of its own, in the same order, and the list counts as one
    // argument: a position of three numbers is a single List.
    return create<List>(std::vector<Value>(values.begin(), values.end()));
}

// Label and operation are part of the type, so each table row yields a plain function that needs
// no captured data. The manager is taken because operations are called on one, but nothing of it
// is used.
template <Word label, Word operation, class Answer, class... A>
Answer passOn(VoiceChatManager&, A... arguments) {
    return ask<Answer>(label.letters, operation.letters, {argument(arguments)...});
}

/// Gives the scripts an operation of the service. They call it by its label in the log, without the colon.
template <Word label, Word operation, class Answer, class... A>
void offer(ClassOf<VoiceChatManager>& it) {
    // The view points into the template argument, which lives as long as the program, so it can't
    // dangle.
    const std::string_view name = label.letters;
    // "GetMicVolume:" is offered as "GetMicVolume". Without a colon find gives npos, and substr
    // then keeps the whole label.
    it.operation(name.substr(0, name.find(':')), &passOn<label, operation, Answer, A...>);
}

using String = std::string;

// In each row the first type is the answer and those after it are the arguments, in the order in
// which the service receives them. Changing a label also changes the name that scripts call.
void offerRoom(ClassOf<VoiceChatManager>& it) {
    using Axis = std::vector<float>;
    offer<"GetSDKVersion:", "version", String>(it);
    offer<"IsRoomEntered:", "isRoomEntered", bool>(it);
    offer<"GetRoomType:", "room.type", int>(it);
    offer<"GetQualityTips:", "room.quality", String>(it);
    offer<"UpdateAudioRecvRange:", "room.setRange", int, int>(it);
    // All four lists go over as separate arguments, the position in whole numbers and the three
    // axes in floats.
    offer<"UpdateSelfPosition:", "room.setPosition", int, std::vector<int>, Axis, Axis, Axis>(it);  // ahead, right, up
}

// Setters answer with an int from the service, while the questions about a device's or stream's
// state answer with a bool. Some labels have no colon, which affects the log line but not the
// script name.
void offerAudio(ClassOf<VoiceChatManager>& it) {
    offer<"GetMicState", "audio.micState", int>(it);
    offer<"GetMicLevel", "audio.micLevel", int>(it);
    offer<"SetMicVolume", "audio.setMicVolume", int, int>(it);
    offer<"GetMicVolume:", "audio.micVolume", int>(it);
    offer<"EnableAudioCaptureDevice", "audio.enableCapturing", int, bool>(it);
    offer<"IsAudioCaptureDeviceEnabled", "audio.isCapturing", bool>(it);
    offer<"EnableAudioSend", "audio.enableSending", int, bool>(it);
    offer<"IsAudioSendEnabled", "audio.isSending", bool>(it);
    offer<"GetSpeakerState:", "audio.speakerState", int>(it);
    offer<"GetSpeakerLevel:", "audio.speakerLevel", int>(it);
    offer<"SetSpeakerVolume:", "audio.setSpeakerVolume", int, int>(it);
    offer<"GetSpeakerVolume:", "audio.speakerVolume", int>(it);
    offer<"EnableAudioPlayDevice:", "audio.enablePlaying", int, bool>(it);
    offer<"IsAudioPlayDeviceEnabled:", "audio.isPlaying", bool>(it);
    offer<"EnableAudioRecv:", "audio.enableReceiving", int, bool>(it);
    offer<"IsAudioRecvEnabled:", "audio.isReceiving", bool>(it);
    offer<"EnableLoopBack:", "audio.enableLoopBack", int, bool>(it);
    offer<"AddAudioBlackList:", "audio.block", int, String>(it);  // an open id
    offer<"RemoveAudioBlackList:", "audio.unblock", int, String>(it);
    offer<"InitSpatializer:", "audio.initSpatial", int, String>(it);          // the model's file
    offer<"EnableSpatializer:", "audio.enableSpatial", int, bool, bool>(it);  // on, for the team too
    offer<"IsEnableSpatializer:", "audio.isSpatial", bool>(it);
}

/// Times are milliseconds.
void offerEffects(ClassOf<VoiceChatManager>& it) {
    offer<"StartAccompany:", "effects.startMusic", int, String, bool, int, int>(it);  // file, loop back, loops, time
    offer<"StopAccompany:", "effects.stopMusic", int, int>(it);
    offer<"IsAccompanyPlayEnd:", "effects.hasMusicEnded", bool>(it);
    offer<"PauseAccompany:", "effects.pauseMusic", int>(it);
    offer<"ResumeAccompany:", "effects.resumeMusic", int>(it);
    offer<"EnableAccompanyPlay:", "effects.enableMusic", int, bool>(it);
    offer<"EnableAccompanyLoopBack:", "effects.enableMusicLoopBack", int, bool>(it);
    offer<"SetAccompanyVolume:", "effects.setMusicVolume", int, int>(it);
    offer<"GetAccompanyVolume:", "effects.musicVolume", int>(it);
    // Length and position are unsigned, matching the unsigned argument of the seek below, so a
    // position that was read can be passed back unchanged.
    offer<"GetAccompanyFileTotalTimeByMs:", "effects.musicLength", unsigned>(it);
    offer<"GetAccompanyFileCurrentPlayedTimeByMs:", "effects.musicPosition", unsigned>(it);
    offer<"SetAccompanyFileCurrentPlayedTimeByMs:", "effects.seekMusic", int, unsigned>(it);
    // Its id, file, whether it loops, pitch, pan and gain.
    offer<"PlayEffect:", "effects.play", int, int, String, bool, double, double, double>(it);
    offer<"PauseEffect:", "effects.pause", int, int>(it);
    offer<"ResumeEffect:", "effects.resume", int, int>(it);
    offer<"StopEffect:", "effects.stop", int, int>(it);
    offer<"PauseAllEffects:", "effects.pauseAll", int>(it);
    offer<"ResumeAllEffects:", "effects.resumeAll", int>(it);
    offer<"StopAllEffects:", "effects.stopAll", int>(it);
    offer<"setVoiceType:", "effects.setVoiceType", int, int>(it);
    offer<"SetKaraokeType:", "effects.setKaraokeType", int, int>(it);
    offer<"SetEffectsVolume:", "effects.setVolume", int, int>(it);
    offer<"GetEffectsVolume:", "effects.volume", int>(it);
}

/// A single text is the path of a file.
void offerPushToTalk(ClassOf<VoiceChatManager>& it) {
    // Bytes take the overload of `argument` for single values, so the buffer arrives whole.
    offer<"ApplyPTTAuthbuffer:", "talk.authenticate", int, Bytes>(it);
    offer<"SetMaxMessageLength:", "talk.setLongest", int, int>(it);
    offer<"StartRecording:", "talk.record", int, String>(it);
    offer<"StartRecordingWithStreamingRecognition:", "talk.recordAndRecognise", int, String, String>(
        it);  // path, language
    offer<"StopRecording:", "talk.stopRecording", int>(it);
    offer<"CancelRecording:", "talk.cancelRecording", int>(it);
    offer<"UploadRecordedFile:", "talk.upload", int, String>(it);
    offer<"DownloadRecordedFile:", "talk.download", int, String, String>(it);  // file id, path
    offer<"PlayRecordedFile:", "talk.play", int, String>(it);
    offer<"StopPlayFile:", "talk.stopPlaying", int>(it);
    offer<"GetFileSize:", "talk.fileSize", int, String>(it);
    offer<"GetVoiceFileDuration:", "talk.fileDuration", int, String>(it);
    offer<"SpeechToText:", "talk.toText", int, String, String>(it);  // file id, language
}

}  // namespace

// Registers the written methods by hand and lets the tables add the others. makeAuthBuffer isn't
// registered here, as it takes the app's key.
void VoiceChatManager::describe(ClassOf<VoiceChatManager>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("JoinRoomBtn_Click", &VoiceChatManager::JoinRoomBtn_Click);
    it.operation("AudienceJoin_Click", &VoiceChatManager::AudienceJoin_Click);
    it.operation("AnchorJoin_Click", &VoiceChatManager::AnchorJoin_Click);
    it.operation("ChangeRoomType", &VoiceChatManager::ChangeRoomType);
    it.operation("OpenMicBtn_Click", &VoiceChatManager::OpenMicBtn_Click);
    it.operation("CloseMicBtn_Click", &VoiceChatManager::CloseMicBtn_Click);
    it.operation("OpenSpeakerBtn_Click", &VoiceChatManager::OpenSpeakerBtn_Click);
    it.operation("CloseSpeakerBtn_Click", &VoiceChatManager::CloseSpeakerBtn_Click);
    it.operation("SetLogLevel", &VoiceChatManager::SetLogLevel);
    it.operation("SetLogPath", &VoiceChatManager::SetLogPath);
    it.operation("PrintLog", &VoiceChatManager::PrintLog);
    it.operation("unInit", &VoiceChatManager::unInit);
    it.operation("onAppPause", &VoiceChatManager::onAppPause);
    // Scripts name the room that they leave, but there is only one.
    it.operation(
        "QuitRoomBtn_Click", +[](VoiceChatManager&, Arguments) { return ask("QuitRoomBtn_Click:", "exitRoom"); });
    offerRoom(it);
    offerAudio(it);
    offerEffects(it);
    offerPushToTalk(it);
}
DORVO_CLASS(VoiceChatManager);

}  // namespace dorvo
