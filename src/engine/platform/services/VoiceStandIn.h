#pragma once
#include <map>
#include <optional>

#include "engine/object/Collections.h"
#include "engine/platform/services/VoiceService.h"

namespace dorvo {

/// Stands in for the voice chat. It has no microphone, no server and no files: it remembers what is switched and set,
/// and lets everything succeed by the next poll. The native side's file says otherwise, operation by operation:
///
///     "voice": {
///       "answers": { "talk.fileDuration": 2500, "talk.record": 4097 },       a code other than 0 does nothing more
///       "notices": { "enterRoom": [ ["roomEntered", 0, ""], ["membersChanged", 1, 2, ["ann", "bo"]] ] }
///     }
class VoiceStandIn : public VoiceService {
public:
    VoiceStandIn();
    Value call(const std::string& operation, const Arguments& arguments) override;
    std::vector<Notice> poll() override;

private:
    /// Answers what a friendly service would tell of it.
    std::vector<Notice> carryOut(const std::string& operation, const Arguments& arguments);
    std::vector<Notice> talk(const std::string& operation, const Arguments& arguments);

    Ref<Dictionary> answers_, notices_;  // none where the file says nothing
    std::map<std::string, Value> facts_;
    struct Recording {
        Value path;
        bool isRecognised;
    };
    std::optional<Recording> recording_;
    std::vector<Notice> waiting_;
};

}  // namespace dorvo
