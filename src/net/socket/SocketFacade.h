#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

class DorvoSocketManager;

/// The scripts' way to one of the two connections, which `DorvoCore` holds. It turns the connection's events into
/// events of the app: "connNetSucEvent", "connNetRetryEvent", "connNetFaultEvent" and "connNetDisEvent". Their `data`
/// is the connection's event, their `data2` is true for the game and false for the chat.
class SocketFacade {
public:
    constexpr explicit SocketFacade(bool isMain) : isMain_(isMain) {}

    /// Makes the connection when there is none.
    void connect(const std::string& host, std::int32_t port) const;
    /// Both are told as a loss without `data`. After a close the connection is kept for the next connect.
    void close() const;
    void dispose() const;
    bool isConnected() const;

private:
    Ref<DorvoSocketManager>& connection() const;

    bool isMain_;
};

/// The connection to the game server.
class GameSocket {
public:
    static void connectGameSocket(const std::string& host, std::int32_t port) { facade.connect(host, port); }
    static void closeGameSocket() { facade.close(); }
    static void disposeGameSocket() { facade.dispose(); }
    static bool isGameSocketConnect() { return facade.isConnected(); }

private:
    static constexpr SocketFacade facade{true};
};

/// The connection to the chat server. It never has a key.
class ChatSocket {
public:
    static void connectChatSocket(const std::string& host, std::int32_t port) { facade.connect(host, port); }
    static void closeChatSocket() { facade.close(); }
    static void disposeChatSocket() { facade.dispose(); }
    static bool isChatSocketConnect() { return facade.isConnected(); }

private:
    static constexpr SocketFacade facade{false};
};

}  // namespace dorvo
