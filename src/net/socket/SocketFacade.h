#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

class DorvoEvent;
class DorvoSocketManager;

/// The scripts' way to one of the two connections, which `DorvoCore` holds. It turns the connection's events into
/// events of the app: "connNetSucEvent", "connNetRetryEvent", "connNetFaultEvent" and "connNetDisEvent". Their `data`
/// is the connection's event, their `data2` is true for the game and false for the chat.
class SocketFacade {
protected:
    constexpr explicit SocketFacade(bool isMain) : isMain_(isMain) {}

    /// Makes the connection when there is none.
    void connect(const std::string& host, std::int32_t port) const;
    /// Both are told as a loss without `data`. After a close the connection is kept for the next connect.
    void close() const;
    void dispose() const;
    bool isConnected() const;
    Ref<DorvoSocketManager>& connection() const;

private:
    Ref<DorvoSocketManager> newConnection() const;
    void connSuccessGameSocketHandle(DorvoEvent& event) const;
    void reconnGameSocketHandle(DorvoEvent& event) const;
    void onGameSocketErrorHandle(DorvoEvent& event) const;
    void onDisconnectGameSocketHandle(DorvoEvent& event) const;
    void tell(const char* name, DorvoEvent* cause) const;

    bool isMain_;
};

/// The connection to the game server.
class GameSocket : SocketFacade {
public:
    static const GameSocket& Instance();

    void connectGameSocket(const std::string& host, std::int32_t port) const { connect(host, port); }
    void closeGameSocket() const { close(); }
    void disposeGameSocket() const { dispose(); }
    bool isGameSocketConnect() const { return isConnected(); }
    const Ref<DorvoSocketManager>& getGameSocket() const { return connection(); }

private:
    constexpr GameSocket() : SocketFacade(true) {}
};

/// The connection to the chat server. It never has a key.
class ChatSocket : SocketFacade {
public:
    static const ChatSocket& Instance();

    void connectChatSocket(const std::string& host, std::int32_t port) const { connect(host, port); }
    void closeChatSocket() const { close(); }
    void disposeChatSocket() const { dispose(); }
    bool isChatSocketConnect() const { return isConnected(); }
    const Ref<DorvoSocketManager>& getChatSocket() const { return connection(); }

private:
    constexpr ChatSocket() : SocketFacade(false) {}
};

}  // namespace dorvo
