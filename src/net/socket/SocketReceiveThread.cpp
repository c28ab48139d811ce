#include "net/socket/SocketReceiveThread.h"

#include <deque>
#include <mutex>

#include "base/DES.h"
#include "engine/log/Log.h"
#include "engine/net/Socket.h"
#include "net/messages/ByteArray.h"
#include "net/messages/ByteArrayBuffer.h"

namespace dorvo {

/// What the sockets' thread and the main thread share. One receive is under way at a time, and only that cuts frames.
class SocketReceiveThread::Inbox : public std::enable_shared_from_this<Inbox> {
public:
    explicit Inbox(const Ref<Socket>& socket) : socket_(socket) {}

    void setKey(std::shared_ptr<const DES> key) {
        std::lock_guard lock(lock_);
        des = std::move(key);
    }

    void receive() {
        try {
            socket_->receive(byteLenght, [self = shared_from_this()](Bytes bytes, const std::string&) {
                if (!bytes.empty()) self->endReceive(bytes);
            });
        } catch (const Error&) {  // it has ended, which the connection sees for itself
        }
    }

    std::optional<Bytes> take() {
        std::unique_lock lock(lock_);
        if (buf_cache.empty()) return {};
        Bytes oldest = std::move(buf_cache.front());
        buf_cache.pop_front();
        waiting_ -= weightOf(oldest);
        bool goesOn = waiting_ < mostWaiting / 2 && std::exchange(isFull_, false);
        lock.unlock();
        if (goesOn) receive();
        return oldest;
    }

private:
    static constexpr std::size_t byteLenght = 2048;      // of one receive
    static constexpr std::size_t mostWaiting = 8 << 20;  // a server that talks faster than frames go has to wait

    static std::size_t weightOf(const Bytes& payload) { return payload.size() + 64; }

    void endReceive(const Bytes& chunk) {
        try {
            std::lock_guard lock(lock_);
            byteBuffer.push(chunk, [this](Bytes payload) {
                waiting_ += weightOf(payload);
                buf_cache.push_back(des ? des->decrypt(payload) : std::move(payload));
            });
            isFull_ = waiting_ >= mostWaiting;
            if (isFull_) return;
        } catch (const std::exception& error) {
            log::warning(std::string("the connection is dropped: ") + error.what());
            return socket_->close();
        }
        receive();
    }

    const Ref<Socket> socket_;
    std::mutex lock_;  // for all below
    ByteArrayBuffer byteBuffer;
    std::shared_ptr<const DES> des;
    std::deque<Bytes> buf_cache;
    std::size_t waiting_ = 0;
    bool isFull_ = false;
};

SocketReceiveThread::SocketReceiveThread(const Ref<Socket>& socket) : inbox_(std::make_shared<Inbox>(socket)) {}

void SocketReceiveThread::setKey(const std::shared_ptr<const DES>& des, std::int32_t isOpenKey) {
    if (inbox_) inbox_->setKey(isOpenKey != 0 ? des : nullptr);
}

void SocketReceiveThread::receiveSocket() {
    if (inbox_) inbox_->receive();
}

Ref<ByteArray> SocketReceiveThread::checkHaveCeche() {
    std::optional<Bytes> payload = inbox_ ? inbox_->take() : std::nullopt;
    if (!payload) return nullptr;
    Ref<ByteArray> buffer = ByteArrayBuffer::getByteArray(std::move(*payload));
    buffer->createIndex();
    return buffer;
}

void SocketReceiveThread::onEnd() {
    inbox_ = nullptr;
    DorvoDyBehaviour::onEnd();
}

void SocketReceiveThread::describe(ClassOf<SocketReceiveThread>& it) {
    it.extends<DorvoDyBehaviour>();
    it.holds(&SocketReceiveThread::inbox_);
}
DORVO_CLASS(SocketReceiveThread);

}  // namespace dorvo
