/*
 * Drives a connection from one step per frame. Until there is a socket, the step polls the
 * connecting thread for its reports; from then on it takes payloads from the receiving thread, has
 * them parsed into records and passes these to the command. Sending goes the other way: a caller
 * fills a record from getSocketSendData, and sendDataProxy encodes it for the sending thread and
 * then gives it back for reuse. Nothing moves before conn, which registers the step. The
 * connection list, the spare records and the id lists are static, so all connections share them.
 */
#include "net/socket/DorvoSocketManager.h"

#include <algorithm>

#include "app/DorvoModelLocator.h"
#include "app/GameuiPanel.h"
#include "base/DES.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoEventEnum.h"
#include "engine/log/Log.h"
#include "engine/net/Socket.h"
#include "engine/object/Text.h"
#include "engine/time/Clock.h"
#include "net/messages/ByteArray.h"
#include "net/messages/ByteArrayBuffer.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"
#include "net/messages/DorvoSocketSendDataProxy.h"
#include "net/messages/Spares.h"
#include "net/routing/DorvoCommand.h"
#include "net/routing/Notification.h"
#include "net/routing/ServerCodeCollection.h"
#include "net/socket/SocketConnThread.h"
#include "net/socket/SocketReceiveThread.h"
#include "net/socket/SocketSendThread.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {
namespace {

// The rest waits for later frames: of 12 waiting messages, 5 are handed out in the first frame, 5
// in the second and 2 in the third.
constexpr int messagesPerFrame = 5;

/// Message ids that a script function names, separated by commas. It is asked once in a run.
struct IdList {
    void ask() {
        // Marked before the scripts are called, so a call that fails isn't tried again either.
        if (std::exchange(wasAsked, true)) return;
        ids = text::split(DorvoCallLuaTool::callLuaReStr(function).value_or(""), ",");
    }
    // Ids are compared as decimal text: 12 finds "12" but not "012". Until ask has run the list is
    // empty and nothing matches.
    bool has(std::int16_t id) const { return std::ranges::find(ids, std::to_string(id)) != ids.end(); }

    // Kept as a bare pointer, so the text has to outlive the list, as the literals below do.
    const char* function;
    bool wasAsked = false;
    std::vector<std::string> ids;
};
constinit IdList ignSocket{"DorvoLuaHooks.ignSocket"};  // their traffic isn't logged
// The scripts count on being asked for these three; nothing here goes by them.
constinit IdList ignSocket2{"DorvoLuaHooks.ignSocket2"};
constinit IdList sendSockCry{"GameMMLua.sendSocketNeedEncrypt"};
constinit IdList recSockCry{"GameMMLua.recSocketNeedEncrypt"};

constinit std::vector<std::int16_t> cacheRecProxys;

// Empties the member before disposing, so that code reached from Dispose finds no worker there. An
// empty member is left alone.
template <class T>
void dispose(Ref<T>& worker) {
    if (Ref<T> ended = std::exchange(worker, nullptr)) ended->Dispose();
}

/// The same payload with its body inflated. The flag stays 1.
Ref<ByteArray> inflated(ByteArray& packed) {
    Bytes body = packed.uncompress();
    Ref<ByteArray> plain = ByteArrayBuffer::getByteArray(packed.GetCapacity());
    // The head is copied as it came, so id, codes and flag keep their places when the payload is
    // read again from its start.
    plain->WriteBytes(view(packed.getByte()), 0, ByteArray::receivedHead).WriteBytes(view(body));
    plain->format();
    return plain;
}

}  // namespace

constinit std::vector<Ref<DorvoSocketManager>> DorvoSocketManager::socketList;
// Besides being a store, this is how sendDataProxy recognises a record that was sent before.
constinit std::vector<Ref<DorvoSocketSendDataProxy>> DorvoSocketManager::cacheSendSockets;
constinit std::vector<Ref<DorvoSocketReceiveDataProxy>> DorvoSocketManager::cacheRecSockets;

void DorvoSocketManager::onMade() {
    DorvoManaBase::onMade();
    enterList();
}

// Adds the connection once, however often it is called: onMade enters it, and conn enters it again
// after a close(true) has taken it off.
void DorvoSocketManager::enterList() {
    if (std::ranges::find(socketList, Ref(this)) == socketList.end()) socketList.emplace_back(this);
}

void DorvoSocketManager::onEnd() {
    close(true);
    DorvoManaBase::onEnd();
}

// Connecting and closing ----------------------------------------------------------------------------------------------

void DorvoSocketManager::conn(const std::string& host, std::int32_t port) {
    if (isDispose) throw ArgumentError("a connection that was disposed of can't connect");
    DorvoDebug::socketLog("conn socket++++: " + host + "/" + std::to_string(port));
    GameuiPanel::addSocket(host, port);
    serverURL = host;
    serverPort = port;
    enterList();  // or quitting would leave it open
    // Must come before the new frame listener, or two steps would run each frame. The old socket
    // itself is closed by connSocket, which ends the earlier cycle.
    dropStream();
    if (!connThread) {
        connThread = create<SocketConnThread>();
        DorvoDebug::socketLog("socket conn new new new");
    }
    connThread->connSocket(host, port);
    // An attempt may end before the listener is in place without being missed: its reports queue
    // up until step asks for them.
    frameId = addFrameListener({this, &DorvoSocketManager::step}, "DorvoSocketmanager_" + std::to_string(port));
    initIgnSocket();
}

void DorvoSocketManager::initIgnSocket() {
    ignSocket2.ask();
    ignSocket.ask();
}

void DorvoSocketManager::get_sendSocketNeedEncrypt() { sendSockCry.ask(); }
void DorvoSocketManager::get_recSocketNeedEncrypt() { recSockCry.ask(); }

/// Ends all that belongs to the present socket.
void DorvoSocketManager::dropStream() {
    // Zero means that no listener is registered, so a second call in a row removes nothing.
    if (frameId != 0) removeFrameListener(std::exchange(frameId, 0));
    disconn_total = -1;
    startCheckIsDisconnect = false;
    dispose(sendThread);
    dispose(recThread);
    // An empty clientSocket is what makes step poll the connecting thread again.
    clientSocket = nullptr;
}

void DorvoSocketManager::close(bool del) {
    DorvoDebug::socketLog("close socket", serverURL, serverPort);
    dropStream();
    // The socket belongs to the connecting thread, so ending that is what closes it; dropStream
    // only lets go of it.
    dispose(connThread);
    if (del) std::erase(socketList, Ref(this));
    des = nullptr;
}

// Passes false because close(true) would erase from the list while the loop walks it.
void DorvoSocketManager::closeAll() {
    for (const Ref<DorvoSocketManager>& connection : socketList)
        if (connection) connection->close(false);
}

// False during the attempts too, since clientSocket is set only on success. After a loss the
// socket is still there but no longer connected.
bool DorvoSocketManager::isConneted() const { return clientSocket && clientSocket->isConnected(); }

std::int32_t DorvoSocketManager::getCurrentFrame() const { return static_cast<std::int32_t>(Clock::frame()); }

void DorvoSocketManager::dispatchErrorEvent() {
    trace("socket onErrorEvent", serverURL, serverPort);
    dispatchEvent(DorvoEventEnum::onErrorEvent);
}

// May be called before there is a connection: the key is kept, and onConnected hands it to the new
// threads.
void DorvoSocketManager::setKey(const Bytes& key) {
    des = std::make_shared<DES>(key);
    handOutKey();
}

void DorvoSocketManager::setOenKey(std::int32_t keySwitch) {
    isOpenKey = keySwitch;
    handOutKey();
}

// Runs on each change of key or switch and once on connecting. Missing threads are passed over.
// With the switch at 0 the receiving thread gets no key at all, even if one is set.
void DorvoSocketManager::handOutKey() {
    if (sendThread) sendThread->setKey(des, isOpenKey);
    if (recThread) recThread->setKey(des, isOpenKey);
}

// Each frame ----------------------------------------------------------------------------------------------------------

void DorvoSocketManager::step(const Arguments&) {
    if (!clientSocket) hearOfConnecting();
    // Asked first: once the socket has ended, all that came over it is waiting.
    const bool wasConnected = isConneted();
    // handOutMessages has to stand on the left: behind wasConnected it would be skipped on every
    // frame with a live connection. A message handed out after the end also resets the count, so
    // the wait for the loss starts after the last one.
    if (handOutMessages() || wasConnected)
        disconn_total = -1;
    else
        watchForLoss();
}

// Takes at most one report a frame. After a retry there is nothing to start here, as the
// connecting thread goes on to its next address by itself.
void DorvoSocketManager::hearOfConnecting() {
    using Report = SocketConnThread::Report;
    std::optional<Report> report = connThread ? connThread->nextReport() : std::nullopt;
    if (!report) return;
    if (report->kind == Report::connected) return onConnected();
    if (report->kind == Report::failed) return dispatchErrorEvent();
    trace("socket onReconnectEvent", serverURL, serverPort);
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onReconnectEvent, report->retryText));
}

void DorvoSocketManager::onConnected() {
    DorvoDebug::socketLog("conn socket suc", serverURL, serverPort);
    clientSocket = connThread->clientSocket();
    startCheckIsDisconnect = true;  // also when the server has hung up already: who hears of success hears of the loss
    recThread = create<SocketReceiveThread>(clientSocket);
    sendThread = create<SocketSendThread>(clientSocket, !isMainSocket);
    // Before receiveSocket, since payloads are decrypted as they arrive: those that came in
    // without the key would be stored as they are.
    handOutKey();
    recThread->receiveSocket();
    // Comes last because a listener may close the connection or connect anew, which replaces the
    // members set above.
    dispatchEvent(DorvoEventEnum::onCompleteEvent);
}

/// Whether there were any.
bool DorvoSocketManager::handOutMessages() {
    int count = 0;
    // recThread is tested in each round, as the handler of the message before may have closed the
    // connection. A message that throws counts as well and doesn't hold up those behind it.
    for (; count < messagesPerFrame && recThread; ++count) {
        Ref<ByteArray> payload = recThread->checkHaveCeche();
        if (!payload) break;
        try {
            dispatchMsg(std::move(payload));
        } catch (const std::exception& error) {
            log::exception("a message from " + serverURL, error);
        }
    }
    return count > 0;
}

void DorvoSocketManager::watchForLoss() {
    // The count starts at -1, so the first quiet frame makes it 0. At a target of 30 frames the
    // event comes on the 31st quiet frame in a row.
    if (!startCheckIsDisconnect || ++disconn_total < DorvoEngConfig::targetFrameRate) return;
    // Cleared before the event, so the loss is told once and a listener that calls conn doesn't
    // have its fresh state overwritten.
    startCheckIsDisconnect = false;
    disconn_total = -1;
    trace("socket onDisconnectEvent", serverURL, serverPort);
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onDisconnectEvent, serverURL, serverPort));
}

// Messages ------------------------------------------------------------------------------------------------------------

void DorvoSocketManager::dispatchMsg(Ref<ByteArray> payload) {
    // Reads the head (two bytes of id, four of codes, one flag), inflates the body if the flag is
    // 1, then parses and hands out the record. Messages with id 0, a body that can't be inflated
    // or no parser are dropped.
    if (!payload) return;
    payload->readIndex = 0;
    const std::int16_t id = payload->ReadShort();
    if (id == 0) return DorvoDebug::socketLog("socket head is 0");
    payload->ReadInt();  // back code and error code
    if (payload->ReadByte() == 1 && needCompress) {
        try {
            payload = inflated(*payload);
        } catch (const Error&) {
            return DorvoDebug::socketLog("socket compress error 0", id);
        }
    }

    // The head has been read by now, and an inflated payload has just been written; either way the
    // parser starts at the first byte.
    payload->readIndex = 0;
    Ref<DorvoSocketReceiveDataProxy> record = parserSocketData(id, payload);
    if (!record) return ByteArrayBuffer::recycle(std::move(payload));
    if (DorvoDebug::enabled && (!ignSocket.has(id) || ToolUtils::isRelease2()))
        DorvoDebug::socketLog("socket receive:" + record->createReceiveByteArray()->log);
    notify(id, record);

    // Looked up after the handlers have run, so one that calls addCacheRecProxy keeps this very
    // record. Its payload isn't recycled either. If a handler throws, control doesn't get here and
    // neither is reused.
    if (std::ranges::find(cacheRecProxys, id) != cacheRecProxys.end()) return;
    ByteArrayBuffer::recycle(std::move(payload));
    if (!DorvoCore::byteArrayData_flag2) return;
    record->clear();
    spares::keep(cacheRecSockets, std::move(record));
}

Ref<DorvoSocketReceiveDataProxy> DorvoSocketManager::parserSocketData(std::int16_t id, const Ref<ByteArray>& payload) {
    const std::string& name = ServerCodeCollection::getSocketEvent(id);
    return name.empty() ? nullptr : ServerCodeCollection::invokeMethod(name, payload);
}

void DorvoSocketManager::notify(std::int16_t id, const Ref<DorvoSocketReceiveDataProxy>& record) {
    const std::string& name = ServerCodeCollection::getSocketEvent(id);
    // Taken out of the member while handlers run. Should one of them cause another message to be
    // dispatched, that call finds the member empty and makes its own notification instead of
    // renewing the one in use.
    Ref<Notification> message = std::move(notification_);
    if (message)
        message->renew(name, record);
    else
        message = create<Notification>(name, record);
    const Ref<DorvoCommand> command = DorvoCore::instance()->modelLocator->getReceiveSocketDataCommand();
    command->receiveDataFromSocketEvent(*message, isMainSocket);
    if (message->references() == 1) notification_ = std::move(message);  // unless the command has kept it
}

// Holds for all connections, and entering an id twice changes nothing.
void DorvoSocketManager::addCacheRecProxy(std::int16_t id) {
    if (std::ranges::find(cacheRecProxys, id) == cacheRecProxys.end()) cacheRecProxys.push_back(id);
}

Ref<DorvoSocketSendDataProxy> DorvoSocketManager::getSocketSendData(std::int16_t messageId, std::int16_t back) {
    Ref<DorvoSocketSendDataProxy> message = DorvoCore::byteArrayData_flag ? spares::take(cacheSendSockets) : nullptr;
    if (message) {
        // recycle has cleared it already, but an earlier sender that kept its reference may have
        // written into it since.
        message->clear();
    } else {
        message = create<DorvoSocketSendDataProxy>();
        message->createIndex();
    }
    message->addMsgHead(messageId);
    message->addShortData(back);
    return message;
}

bool DorvoSocketManager::sendDataProxy(const Ref<DorvoSocketSendDataProxy>& message) {
    // A spare record is cleared and may be given to another sender at any moment, so it must not
    // be encoded.
    if (spares::has(cacheSendSockets, message)) {
        LogWarning("socket message was sent already: each needs a record of its own");
        return false;
    }
    const std::int16_t id = message->msgHead;
    const bool isSent = isConneted();
    if (isSent) {
        Ref<SocketLog> encoded = message->createSendByteArray();
        if (!ignSocket.has(id)) DorvoDebug::socketLog("socket send: " + encoded->log);
        // Needs no test of its own: onConnected sets sendThread together with clientSocket, and
        // dropStream drops both.
        sendThread->sendSocket(*encoded->bytea, id);
    } else {
        trace("socket not conn success", id);
    }
    recycle(message);
    return isSent;
}

void DorvoSocketManager::recycle(const Ref<DorvoSocketSendDataProxy>& message) {
    if (!DorvoCore::byteArrayData_flag) return;
    // Cleared on the way in, so the spares don't hold on to the contents of old messages.
    message->clear();
    spares::keep(cacheSendSockets, message);
}

// Members that work on one connection are entered as operations and properties, static ones as
// functions and variables.
void DorvoSocketManager::describe(ClassOf<DorvoSocketManager>& it) {
    using Self = DorvoSocketManager;
    it.extends<DorvoManaBase>();
    it.constructor();
    it.operation("conn", &Self::conn);
    it.operation("reconn", &Self::reconn);
    it.operation("close", &Self::close);
    it.operation("isConneted", &Self::isConneted);
    it.operation("dispatchErrorEvent", &Self::dispatchErrorEvent);
    it.operation("setKey", &Self::setKey);
    it.operation("sendDataProxy", &Self::sendDataProxy);
    it.operation("getCurrentFrame", &Self::getCurrentFrame);
    it.function("closeAll", &closeAll);
    it.function("getSocketSendData", &getSocketSendData);
    it.function("addCacheRecProxy", &addCacheRecProxy);
    it.function("get_sendSocketNeedEncrypt", &get_sendSocketNeedEncrypt);
    it.function("get_recSocketNeedEncrypt", &get_recSocketNeedEncrypt);
    it.property("serverURL", &Self::serverURL);
    it.property("serverPort", &Self::serverPort);
    it.property("isMainSocket", &Self::isMainSocket);
    it.property("clientSocket", &Self::clientSocket);
    it.property("connThread", &Self::connThread);
    it.property("recThread", &Self::recThread);
    it.property("sendThread", &Self::sendThread);
    it.variable("flag5", &ByteDataBase::flag5);
    it.variable("needCompress", &needCompress);
    // An atomic, so it goes through a pair of functions that load and store it rather than by its
    // address.
    it.staticProperty(
        "largestFrame", +[] { return ByteArrayBuffer::largestFrame.load(); },
        +[](std::int32_t bytes) { ByteArrayBuffer::largestFrame = bytes; });
    it.variable("confirmPopId", &confirmPopId);
    it.variable("socketList", &socketList);
    it.variable("cacheSendSockets", &cacheSendSockets);
    it.variable("cacheRecSockets", &cacheRecSockets);
    it.holds(&Self::notification_);
}
DORVO_CLASS(DorvoSocketManager);

}  // namespace dorvo
