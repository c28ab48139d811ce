#pragma once
#include "engine/object/Object.h"

namespace dorvo {

/// The ids of the messages that the framework knows itself: the keep-alives, which the scripts send.
class ServerInterface : public Object {
public:
    static void describe(ClassOf<ServerInterface>& it);

    static constexpr std::int16_t keeyConnectMsg = 1004;
    static constexpr std::int16_t chat_keeyConnectMsg = 5005;
};

}  // namespace dorvo
