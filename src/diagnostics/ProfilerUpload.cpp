/*
 * Sends diagnostic messages to a server over a single socket. Every send leaves a future in
 * sending_, and the next sendMsg looks there before it sends anything, so a failure shows only
 * with the following message. It then closes the socket and schedules later_connect. ProfilerPanel
 * finds the sender through instance.
 */
#include "diagnostics/ProfilerUpload.h"

#include "engine/net/Socket.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// What a socket calls when it is done, with the place where its error then arrives.
Socket::Done tellingOf(std::future<std::string>& error) {
    // A promise can't be copied, but a callback may be, so its copies share one. It takes a value
    // only once: a second call would throw.
    auto promise = std::make_shared<std::promise<std::string>>();
    error = promise->get_future();
    return [promise](const std::string& what) { promise->set_value(what); };
}

}  // namespace

constinit Ref<ProfilerUpload> ProfilerUpload::instance;

// The first object to connect becomes the shared instance and later ones don't replace it. An open
// socket is closed first, and a new connection begins with the system information.
void ProfilerUpload::connectProfilerServer() {
    if (!instance) instance = this;
    if (clientSocket) closeProfilerSever();
    clientSocket = connectedSocket();
    trace(clientSocket ? "连接服务器成功" : "连接服务器失败，1");
    if (clientSocket) sendMsg(device, DorvoDebug::getSystemInfo());
}

Ref<Socket> ProfilerUpload::connectedSocket() {
    std::optional<Address> server = Address::parse(address);  // looking up a name would wait without a limit
    if (!server) return nullptr;
    try {
        Ref<Socket> socket = create<Socket>();
        std::future<std::string> error;
        socket->connect(*server, port, tellingOf(error), timeOut);
        // Blocks the caller until the socket reports how connecting went. An empty text means
        // success.
        return error.get().empty() ? socket : nullptr;
    } catch (const Error&) {
        return nullptr;
    }
}

void ProfilerUpload::closeProfilerSever() {
    if (Ref<Socket> socket = std::exchange(clientSocket, nullptr)) socket->closeAfterSending();
    // These outcomes belong to the old socket. Left here, they could make the first message over a
    // new one look failed.
    sending_.clear();
    trace("连接服务器失败，2");
}

void ProfilerUpload::sendMsg(std::int32_t type, const std::string& text) {
    if (!clientSocket) return;
    // In both cases this message is dropped. A failed send schedules a new connection; a socket
    // found disconnected is only closed.
    if (hasSendFailed()) return closeAndRetry();
    if (!clientSocket->isConnected()) return closeProfilerSever();
    // Type 3 with the text "a" goes out as "3~a".
    std::string message = std::to_string(type) + "~" + text;
    Sending& sending = sending_.emplace_back(Sending{{}, Clock::realTime()});
    try {
        clientSocket->send({message.begin(), message.end()}, tellingOf(sending.error));
    } catch (const Error&) {
        closeAndRetry();
    }
}

void ProfilerUpload::sendMsg(std::int32_t type, const std::vector<std::string>& lines) {
    std::string text;
    // The separator follows the last line too: "a" and "b" become "a\n!b\n!".
    for (const std::string& line : lines) text += line + "\n!";
    sendMsg(type, text);
}

// Works from the oldest send on and removes those that succeeded. At the first one still open it
// stops, and calls it failed only after more than timeOut. A reported error has used up its future
// but leaves the entry in front, so after true the queue must be cleared before the next call, as
// closeAndRetry does.
bool ProfilerUpload::hasSendFailed() {
    for (; !sending_.empty(); sending_.pop_front()) {
        Sending& oldest = sending_.front();
        if (oldest.error.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return Clock::realTime() - oldest.since > timeOut;
        if (!oldest.error.get().empty()) return true;
    }
    return false;
}

void ProfilerUpload::closeAndRetry() {
    closeProfilerSever();
    setTimeout({this, &ProfilerUpload::later_connect}, 2, "ProfilerUpload");
}

void ProfilerUpload::onEnd() {
    if (clientSocket) closeProfilerSever();
    // Only the object that is the shared instance clears it; another one ending leaves it in
    // place.
    if (instance == this) instance = nullptr;
    DorvoDyBehaviour::onEnd();
}

void ProfilerUpload::describe(ClassOf<ProfilerUpload>& it) {
    using Self = ProfilerUpload;
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.variable("instance", &Self::instance);
    it.variable("address", &Self::address);
    it.variable("port", &Self::port);
    it.property("isConnected", &Self::isConnected);
    it.operation("connectProfilerServer", &Self::connectProfilerServer);
    it.operation("closeProfilerSever", &Self::closeProfilerSever);
    // sendMsg is overloaded, so the casts pick which one is meant. Both are registered under the
    // same name.
    it.operation("sendMsg", static_cast<void (Self::*)(std::int32_t, const std::string&)>(&Self::sendMsg));
    it.operation("sendMsg", static_cast<void (Self::*)(std::int32_t, const std::vector<std::string>&)>(&Self::sendMsg));
    it.operation("later_connect", &Self::later_connect);
    it.holds(&Self::clientSocket);
}
DORVO_CLASS(ProfilerUpload);

}  // namespace dorvo
