#include "net/socket/SocketReceiveThread.h"

#include <mutex>
#include <optional>
#include <vector>

#include "base/DES.h"
#include "engine/log/Log.h"
#include "engine/net/Socket.h"
#include "net/messages/ByteArray.h"
#include "net/messages/ByteArrayBuffer.h"

namespace dorvo {
namespace {

/// Payloads in a row, in one block of memory: most are so small that a block for each would cost more than their bytes.
class Payloads {
public:
    void add(std::string_view payload) {
        bytes_.append(payload);
        ends_.push_back(bytes_.size());
    }
    bool isEmpty() const { return taken_ == ends_.size(); }
    /// The oldest. It is only lent.
    std::string_view take() {
        const std::size_t start = taken_ == 0 ? 0 : ends_[taken_ - 1];
        return std::string_view(bytes_).substr(start, ends_[taken_++] - start);
    }
    std::size_t memory() const { return bytes_.size() + ends_.size() * sizeof(std::size_t); }
    void swap(Payloads& other) {
        bytes_.swap(other.bytes_);
        ends_.swap(other.ends_);
        std::swap(taken_, other.taken_);
    }

private:
    std::string bytes_;
    std::vector<std::size_t> ends_;
    std::size_t taken_ = 0;
};

}  // namespace

/// What the sockets' thread and the main thread share. One receive is under way at a time, and only that cuts frames.
class SocketReceiveThread::Inbox : public std::enable_shared_from_this<Inbox> {
public:
    explicit Inbox(const Ref<Socket>& socket) : workSocket(socket) {}

    void setKey(std::shared_ptr<const DES> key) {
        std::lock_guard lock(lock_);
        des = std::move(key);
    }

    void receive() {
        try {
            workSocket->receive(byteLenght, [self = shared_from_this()](Bytes readData, const std::string&) {
                if (!readData.empty()) self->endReceive(readData);
            });
        } catch (const Error&) {  // it has ended, which the connection sees for itself
        }
    }

    /// The oldest payload, lent until the next call.
    std::optional<std::string_view> take() {
        if (fetched_.isEmpty()) fetch();
        return fetched_.isEmpty() ? std::nullopt : std::optional(fetched_.take());
    }

private:
    static constexpr std::size_t byteLenght = 2048;      // of one receive
    static constexpr std::size_t mostWaiting = 4 << 20;  // a server that talks faster than frames go has to wait

    /// Takes all that waits at once, so that the two threads seldom meet.
    void fetch() {
        Payloads().swap(fetched_);
        std::unique_lock lock(lock_);
        fetched_.swap(buf_cache);
        const bool goesOn = std::exchange(isFull_, false);
        lock.unlock();
        if (goesOn) receive();
    }

    void endReceive(const Bytes& chunk) {
        try {
            std::lock_guard lock(lock_);
            byteBuffer.push(chunk, [this](std::string_view payload) { dispatchMsg(payload); });
            isFull_ = buf_cache.memory() >= mostWaiting;
            if (isFull_) return;
        } catch (const std::exception& error) {
            log::warning(std::string("the connection is dropped: ") + error.what());
            return workSocket->close();
        }
        receive();
    }

    void dispatchMsg(std::string_view payload) {
        if (des)
            buf_cache.add(view(des->decrypt(Bytes(payload.begin(), payload.end()))));
        else
            buf_cache.add(payload);
    }

    const Ref<Socket> workSocket;
    Payloads fetched_;  // the main thread's
    std::mutex lock_;   // for all below
    ByteArrayBuffer byteBuffer;
    std::shared_ptr<const DES> des;
    Payloads buf_cache;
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
    const std::optional<std::string_view> payload = inbox_ ? inbox_->take() : std::nullopt;
    if (!payload) return nullptr;
    Ref<ByteArray> buffer = ByteArrayBuffer::getByteArray(static_cast<std::int32_t>(payload->size()));
    buffer->WriteBytes(*payload);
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
