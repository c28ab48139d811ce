/*
 * Makes, connects and ends the game's and the chat's connection through two constant objects that
 * differ in one flag. The connections sit in DorvoCore, and each call looks its slot up anew. What
 * a connection reports goes through a handler to tell, which sends it on to the app together with
 * the flag.
 */
#include "net/socket/SocketFacade.h"

#include "config/DorvoCore.h"
#include "core/DorvoBehaviour.h"
#include "core/DorvoEventEnum.h"
#include "net/socket/DorvoSocketManager.h"

namespace dorvo {

using Event = DorvoEventEnum;

const GameSocket& GameSocket::Instance() {
    static constexpr GameSocket s_GameSocket;
    return s_GameSocket;
}

const ChatSocket& ChatSocket::Instance() {
    static constexpr ChatSocket s_ChatSocket;
    return s_ChatSocket;
}

// Returns the slot itself, not a copy, so connect can fill it and dispose can empty it.
Ref<DorvoSocketManager>& SocketFacade::connection() const {
    return isMain_ ? DorvoCore::mainSocketManager : DorvoCore::chatSocketManager;
}

void SocketFacade::connect(const std::string& host, std::int32_t port) const {
    // A connection that was only closed is used again with its listeners; a disposed one is
    // replaced.
    if (!connection() || connection()->isDispose) connection() = newConnection();
    connection()->conn(host, port);
}

void SocketFacade::close() const {
    if (!connection()) return;
    connection()->close(true);
    // Closing stops the watch for a loss, so the connection raises no event of its own.
    tell(Event::connNetDisEvent, nullptr);
}

void SocketFacade::dispose() const {
    if (!connection()) return;
    // The slot is emptied first, so whoever is reached from Dispose or the event finds no
    // connection.
    std::exchange(connection(), nullptr)->Dispose();
    tell(Event::connNetDisEvent, nullptr);
}

bool SocketFacade::isConnected() const { return connection() && connection()->isConneted(); }

Ref<DorvoSocketManager> SocketFacade::newConnection() const {
    Ref<DorvoSocketManager> made = create<DorvoSocketManager>();
    made->isMainSocket = isMain_;
    auto listen = [&](const char* name, void (SocketFacade::*handle)(DorvoEvent&) const) {
        // Captures a copy of the facade, which is no more than its flag.
        made->addEventListener(
            name, [self = *this, handle](DorvoEvent& event) { (self.*handle)(event); }, "SocketFacade");
    };
    listen(Event::onErrorEvent, &SocketFacade::onGameSocketErrorHandle);
    listen(Event::onReconnectEvent, &SocketFacade::reconnGameSocketHandle);
    listen(Event::onCompleteEvent, &SocketFacade::connSuccessGameSocketHandle);
    listen(Event::onDisconnectEvent, &SocketFacade::onDisconnectGameSocketHandle);
    return made;
}

void SocketFacade::connSuccessGameSocketHandle(DorvoEvent& event) const { tell(Event::connNetSucEvent, &event); }
void SocketFacade::reconnGameSocketHandle(DorvoEvent& event) const { tell(Event::connNetRetryEvent, &event); }
void SocketFacade::onGameSocketErrorHandle(DorvoEvent& event) const { tell(Event::connNetFaultEvent, &event); }
void SocketFacade::onDisconnectGameSocketHandle(DorvoEvent& event) const { tell(Event::connNetDisEvent, &event); }

void SocketFacade::tell(const char* name, DorvoEvent* cause) const {
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(name, Value(cause), isMain_));
}

}  // namespace dorvo
