#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// The phone's voice chat: rooms to talk in, and recorded messages. Until one is installed, `VoiceStandIn` answers.
///
/// Its operations go by name: those of the service as a whole plainly ("enterRoom"), the others behind "room.",
/// "audio.", "effects." or "talk.". The tables in `VoiceChatManager.cpp` have their arguments and answers.
class VoiceService {
public:
    virtual ~VoiceService() = default;
    static VoiceService& current();
    static void install(std::unique_ptr<VoiceService> service);

    /// A result code of 0 means success.
    virtual Value call(const std::string& operation, const Arguments& arguments) = 0;

    /// Something that has happened:
    ///
    ///     roomEntered      result, error text       recorded    code, path
    ///     roomLeft                                  recognised  code, file id, path, text
    ///     roomTypeChosen   result, error text       uploaded    code, path, file id
    ///     roomTypeChanged  type                     downloaded  code, path, file id
    ///     membersChanged   event id, count, ids     played      code, path
    ///                                               translated  code, file id, text
    struct Notice {
        std::string name;
        Arguments fields;
    };
    /// All since the last poll, in order. This is the only way in which they come, whatever threads the service has.
    virtual std::vector<Notice> poll() = 0;
};

}  // namespace dorvo
