/*
 * Turns each payload into one frame, its length and then the body, and passes it to the socket.
 * The body is encrypted as soon as a key has been set, whatever the switch says. Errors of the
 * send end in the log and don't reach the caller.
 */
#include "net/socket/SocketSendThread.h"

#include "base/DES.h"
#include "engine/log/Log.h"
#include "engine/net/Socket.h"
#include "net/messages/ByteArray.h"
#include "net/messages/ByteArrayBuffer.h"

namespace dorvo {

constexpr std::int16_t asksForTheKey = 1000;

void SocketSendThread::setKey(const std::shared_ptr<const DES>& key, std::int32_t keySwitch) {
    des = key;
    isOpenKey = keySwitch;
}

void SocketSendThread::sendSocket(const ByteArray& payload, std::int16_t id) {
    if (isDispose) return;
    if (!socket_->isConnected()) return LogWarning("socket not connect");
    // The switch starts at 1, so a game connection drops all ids but 1000 until setKey brings a
    // key or another switch.
    if (!isChat && isOpenKey == 1 && !des && id != asksForTheKey) return;

    const Bytes body = des ? des->encrypt(payload.getByte()) : payload.getByte();
    Ref<ByteArray> frame = create<ByteArray>(static_cast<std::int32_t>(body.size()) + ByteArrayBuffer::headLen);
    // The length counts the header too, and is taken from the encrypted body.
    frame->WriteInt(frame->GetCapacity());
    frame->WriteBytes(view(body));
    try {
        socket_->send(frame->getByte(), [id](const std::string& error) {
            if (!error.empty()) log::warning("socket send error / " + std::to_string(id) + " / " + error);
        });
    } catch (const Error& error) {
        LogWarning(error.what());
    }
}

void SocketSendThread::describe(ClassOf<SocketSendThread>& it) {
    it.extends<DorvoDyBehaviour>();
    it.holds(&SocketSendThread::socket_);
}
DORVO_CLASS(SocketSendThread);

}  // namespace dorvo
