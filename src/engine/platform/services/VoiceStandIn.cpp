#include "engine/platform/services/VoiceStandIn.h"

#include <utility>

#include "engine/platform/NativeSide.h"

namespace dorvo {
namespace {

/// The questions that it can answer, as they stand at first.
std::map<std::string, Value> firstFacts() {
    return {{"version", "stand-in"},      {"makeAuthBuffer", Bytes()},
            {"isRoomEntered", false},     {"room.type", 0},
            {"room.quality", ""},         {"audio.micState", 0},
            {"audio.speakerState", 0},    {"audio.isCapturing", false},
            {"audio.isSending", false},   {"audio.isPlaying", false},
            {"audio.isReceiving", false}, {"audio.isSpatial", false},
            {"audio.micVolume", 100},     {"audio.speakerVolume", 100},
            {"effects.volume", 100},      {"effects.musicVolume", 100},
            {"effects.musicPosition", 0}, {"effects.hasMusicEnded", true}};
}

/// The operations whose first argument is the answer to a question from then on.
const std::multimap<std::string, std::string>& settings() {
    static const std::multimap<std::string, std::string> all{{"room.changeType", "room.type"},
                                                             {"audio.enableMic", "audio.isCapturing"},
                                                             {"audio.enableMic", "audio.isSending"},
                                                             {"audio.enableSpeaker", "audio.isPlaying"},
                                                             {"audio.enableSpeaker", "audio.isReceiving"},
                                                             {"audio.enableCapturing", "audio.isCapturing"},
                                                             {"audio.enableSending", "audio.isSending"},
                                                             {"audio.enablePlaying", "audio.isPlaying"},
                                                             {"audio.enableReceiving", "audio.isReceiving"},
                                                             {"audio.enableSpatial", "audio.isSpatial"},
                                                             {"audio.setMicVolume", "audio.micVolume"},
                                                             {"audio.setSpeakerVolume", "audio.speakerVolume"},
                                                             {"effects.setVolume", "effects.volume"},
                                                             {"effects.setMusicVolume", "effects.musicVolume"},
                                                             {"effects.seekMusic", "effects.musicPosition"}};
    return all;
}

/// `[["name", field, …], …]`
std::vector<VoiceService::Notice> noticesIn(const List& told) {
    std::vector<VoiceService::Notice> notices;
    for (const Value& one : told.items)
        if (Ref<List> parts = one.as<List>(); parts && !parts->items.empty())
            notices.push_back({parts->items[0].text(), Arguments(parts->items.begin() + 1, parts->items.end())});
    return notices;
}

std::string idOf(const Value& path) { return "id:" + path.text(); }

}  // namespace

VoiceStandIn::VoiceStandIn() : facts_(firstFacts()) {
    Ref<Dictionary> told = NativeSide::toldOf("voice");
    answers_ = told->get("answers").as<Dictionary>();
    notices_ = told->get("notices").as<Dictionary>();
}

Value VoiceStandIn::call(const std::string& operation, const Arguments& arguments) {
    const Value told = answers_ ? answers_->get(operation) : Value();
    if (auto fact = facts_.find(operation); fact != facts_.end()) return told.isNone() ? fact->second : told;
    if (told.int64() != 0) return told;

    std::vector<Notice> notices = carryOut(operation, arguments);
    if (Ref<List> instead = notices_ ? notices_->get(operation).as<List>() : nullptr) notices = noticesIn(*instead);
    for (Notice& notice : notices) {
        if (notice.name == "roomEntered") facts_["isRoomEntered"] = notice.fields.at(0).int32() == 0;
        waiting_.push_back(std::move(notice));
    }
    return 0;
}

std::vector<VoiceService::Notice> VoiceStandIn::poll() { return std::exchange(waiting_, {}); }

std::vector<VoiceService::Notice> VoiceStandIn::carryOut(const std::string& operation, const Arguments& arguments) {
    for (auto [setting, end] = settings().equal_range(operation); setting != end; ++setting)
        facts_[setting->second] = arguments.at(0);
    facts_["audio.micState"] = int(facts_["audio.isCapturing"].flag() && facts_["audio.isSending"].flag());
    facts_["audio.speakerState"] = int(facts_["audio.isPlaying"].flag() && facts_["audio.isReceiving"].flag());

    if (operation == "uninit") {
        facts_ = firstFacts();
        recording_.reset();
        waiting_.clear();
    } else if (operation == "enterRoom") {
        facts_["room.type"] = arguments.at(1);
        return {{"roomEntered", {0, ""}}};
    } else if (operation == "exitRoom") {
        facts_["isRoomEntered"] = false;
        return {{"roomLeft", {}}};
    } else if (operation == "room.changeType") {
        return {{"roomTypeChosen", {0, ""}}, {"roomTypeChanged", {arguments.at(0)}}};
    }
    return talk(operation, arguments);
}

std::vector<VoiceService::Notice> VoiceStandIn::talk(const std::string& operation, const Arguments& arguments) {
    const Value& first = arguments.at(0);
    if (operation == "talk.record") recording_ = Recording{first, false};
    if (operation == "talk.recordAndRecognise") recording_ = Recording{first, true};
    if (operation == "talk.cancelRecording") recording_.reset();
    if (operation == "talk.stopRecording" && recording_) {
        const auto [path, isRecognised] = *std::exchange(recording_, std::nullopt);
        if (isRecognised) return {{"recognised", {0, idOf(path), path, ""}}};
        return {{"recorded", {0, path}}};
    }
    if (operation == "talk.upload") return {{"uploaded", {0, first, idOf(first)}}};
    if (operation == "talk.download") return {{"downloaded", {0, arguments.at(1), first}}};
    if (operation == "talk.play") return {{"played", {0, first}}};
    if (operation == "talk.toText") return {{"translated", {0, first, ""}}};
    return {};
}

}  // namespace dorvo
