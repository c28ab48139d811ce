#pragma once
#include <cstdint>
#include <string>

#include "engine/log/Log.h"

namespace dorvo {

/// The connection to the game server.
class GameSocket {
public:
    static void connectGameSocket(const std::string& host, std::int32_t port) {
        log::notBuiltYet("GameSocket::connectGameSocket");
    }
    static void closeGameSocket() { log::notBuiltYet("GameSocket::closeGameSocket"); }
    static void disposeGameSocket() { log::notBuiltYet("GameSocket::disposeGameSocket"); }
    static bool isGameSocketConnect() {
        log::notBuiltYet("GameSocket::isGameSocketConnect");
        return false;
    }
};

}  // namespace dorvo
