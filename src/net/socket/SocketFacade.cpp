#include "net/socket/SocketFacade.h"

#include "config/DorvoCore.h"
#include "core/DorvoBehaviour.h"
#include "core/DorvoEventEnum.h"
#include "net/socket/DorvoSocketManager.h"

namespace dorvo {
namespace {

using Event = DorvoEventEnum;

void tell(const char* name, const Value& cause, bool isMain) {
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(name, cause, isMain));
}

Ref<DorvoSocketManager> newConnection(bool isMain) {
    Ref<DorvoSocketManager> connection = create<DorvoSocketManager>();
    connection->isMainSocket = isMain;
    auto passOn = [&](const char* own, const char* ofTheApp) {
        connection->addEventListener(own, [=](DorvoEvent& event) { tell(ofTheApp, &event, isMain); }, "SocketFacade");
    };
    passOn(Event::onCompleteEvent, Event::connNetSucEvent);
    passOn(Event::onReconnectEvent, Event::connNetRetryEvent);
    passOn(Event::onErrorEvent, Event::connNetFaultEvent);
    passOn(Event::onDisconnectEvent, Event::connNetDisEvent);
    return connection;
}

}  // namespace

Ref<DorvoSocketManager>& SocketFacade::connection() const {
    return isMain_ ? DorvoCore::mainSocketManager : DorvoCore::chatSocketManager;
}

void SocketFacade::connect(const std::string& host, std::int32_t port) const {
    if (!connection() || connection()->isDispose) connection() = newConnection(isMain_);
    connection()->conn(host, port);
}

void SocketFacade::close() const {
    if (!connection()) return;
    connection()->close(true);
    tell(Event::connNetDisEvent, {}, isMain_);
}

void SocketFacade::dispose() const {
    if (!connection()) return;
    std::exchange(connection(), nullptr)->Dispose();
    tell(Event::connNetDisEvent, {}, isMain_);
}

bool SocketFacade::isConnected() const { return connection() && connection()->isConneted(); }

}  // namespace dorvo
