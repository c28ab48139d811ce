/*
 * Reports each chat socket call through log::notBuiltYet and opens nothing: host and port go
 * unused, and isChatSocketConnect answers false, so callers see no connection.
 */
#pragma once
#include <cstdint>
#include <string>

#include "engine/log/Log.h"

namespace dorvo {

/// The connection to the chat server.
class ChatSocket {
public:
    static void connectChatSocket(const std::string& host, std::int32_t port) {
        log::notBuiltYet("ChatSocket::connectChatSocket");
    }
    static void closeChatSocket() { log::notBuiltYet("ChatSocket::closeChatSocket"); }
    static void disposeChatSocket() { log::notBuiltYet("ChatSocket::disposeChatSocket"); }
    static bool isChatSocketConnect() {
        log::notBuiltYet("ChatSocket::isChatSocketConnect");
        return false;
    }
};

}  // namespace dorvo
