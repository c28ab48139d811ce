#include "engine/net/Socket.h"

#include <fcntl.h>
#include <linux/sockios.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstring>
#include <deque>
#include <optional>
#include <vector>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/threads/Worker.h"

namespace dorvo {

using Moment = std::chrono::steady_clock::time_point;

static Moment after(double seconds) {
    return std::chrono::steady_clock::now() + std::chrono::milliseconds(static_cast<std::int64_t>(seconds * 1000));
}

struct Socket::Line {
    struct Sending {
        Bytes bytes;
        std::size_t sent;
        Done done;
    };
    explicit Line(int descriptor) : descriptor(descriptor) {}
    ~Line() { ::close(descriptor); }

    enum class Stage { connecting, connected, finishing, closing, ended };

    const int descriptor;
    std::atomic<Stage> stage = Stage::connecting;
    std::atomic<Moment> deadline;  // of connecting and of finishing

    // The attempt. Only the socket thread looks at these once it has the line.
    Done connecting;
    int failure = 0;  // it failed at once

    std::mutex lock;      // for all below
    bool unread = false;  // the other side has closed, and left something to read
    std::size_t most = 0;
    Received receiving;
    std::deque<Sending> sending;

    /// Writes as much of what waits as the system takes now. The error is empty when it went well.
    std::string flush() {
        auto isLeft = [](const Sending& one) { return one.sent < one.bytes.size(); };
        for (auto one = std::ranges::partition_point(sending, std::not_fn(isLeft)); one != sending.end(); ++one) {
            long count = ::send(descriptor, one->bytes.data() + one->sent, one->bytes.size() - one->sent, MSG_NOSIGNAL);
            if (count < 0) return errno == EAGAIN || errno == EINTR ? "" : strerror(errno);
            one->sent += count;
            if (isLeft(*one)) break;
        }
        return "";
    }

    /// Whether the other side has answered nothing for too long, though the system has asked it again and again. The
    /// system's own limit, TCP_USER_TIMEOUT, would also end connections to a server that is there but takes nothing.
    bool isDead() {
        if (std::lock_guard guard(lock); unread) return false;  // what came may still be read
        tcp_info now;
        socklen_t size = sizeof now;
        return getsockopt(descriptor, IPPROTO_TCP, TCP_INFO, &now, &size) == 0 &&
               now.tcpi_last_ack_recv >= 1000u * longestSilence && now.tcpi_probes + now.tcpi_retransmits > 1;
    }

    /// It was closed, and the other side hasn't got all that was sent before.
    bool hasLastWords() {
        if (stage != Stage::finishing) return false;
        std::lock_guard guard(lock);
        int onTheirWay = 0;
        return !sending.empty() || (ioctl(descriptor, SIOCOUTQ, &onTheirWay) == 0 && onTheirWay > 0);
    }
};

/// Serves all sockets. It starts with the first one.
class SocketThread {
    using Line = Socket::Line;
    using Stage = Line::Stage;

public:
    static SocketThread& get() {
        static auto* thread = new SocketThread;  // outlives what still runs when the program ends
        return *thread;
    }

    void add(std::shared_ptr<Line> line) {
        std::lock_guard lock(lock_);
        starting_.push_back(std::move(line));
        wake();
        if (std::exchange(running_, true)) return;
        worker_ = Worker();
        worker_.start([this](Worker::Life& life) {
            life.whenStopping([this] { wake(); });
            run(life);
        });
    }

    void wake() {
        if (isThisThread) return;  // it looks at all lines again before it sleeps
        [[maybe_unused]] auto written = write(wakeUp_[1], "", 1);
    }

private:
    SocketThread() {
        if (pipe2(wakeUp_, O_NONBLOCK | O_CLOEXEC) != 0) throw Error(std::string("no sockets: ") + strerror(errno));
    }

    void run(Worker::Life& life) {
        isThisThread = true;
        std::vector<std::shared_ptr<Line>> lines;
        std::vector<pollfd> polled;
        std::optional<Moment> lastMoment;  // the end of the program waits a little for what was sent before a close
        while (true) {
            if (!lastMoment && life.isStopping()) lastMoment = after(1);
            {
                std::lock_guard lock(lock_);
                lines.insert(lines.end(), starting_.begin(), starting_.end());
                starting_.clear();
                if (lastMoment && (after(0) > *lastMoment || std::ranges::none_of(lines, &Line::hasLastWords))) {
                    running_ = false;
                    return;
                }
            }
            polled.assign(1, {wakeUp_[0], POLLIN, 0});
            for (auto& line : lines) {
                short events = awaited(*line);
                polled.push_back({events ? line->descriptor : -1, events, 0});
            }
            bool hasDeadline = std::ranges::any_of(lines, [](auto& line) { return line->stage != Stage::connected; });
            poll(polled.data(), polled.size(), hasDeadline ? 50 : lines.empty() ? -1 : 1000);
            char ignored[64];
            while (polled[0].revents && read(wakeUp_[0], ignored, sizeof ignored) > 0) {
            }
            for (std::size_t i = 0; i < lines.size(); ++i) serve(*lines[i], polled[i + 1].revents);
            std::erase_if(lines, [](const std::shared_ptr<Line>& line) { return line->stage == Stage::ended; });
        }
    }

    static short awaited(Line& line) {
        if (line.stage == Stage::connecting) return POLLOUT;
        std::lock_guard lock(line.lock);
        if (line.stage == Stage::finishing) return line.sending.empty() ? POLLIN : POLLOUT;
        return (line.receiving ? POLLIN : line.unread ? 0 : POLLRDHUP) | (line.sending.empty() ? 0 : POLLOUT);
    }

    static void serve(Line& line, short events) {
        const Stage stage = line.stage;
        if (stage == Stage::connecting && events) {
            finishConnecting(line);
        } else if (stage == Stage::connected) {
            if (events & ~POLLOUT) receive(line);
            if (events & POLLOUT) send(line);
            if (!events && line.isDead()) end(line, strerror(ETIMEDOUT));
        } else if (stage == Stage::finishing) {
            finishSending(line);
        }
        bool isTimed = stage == Stage::connecting || stage == Stage::finishing;
        if (isTimed && line.stage == stage && after(0) > line.deadline.load()) end(line, strerror(ETIMEDOUT));
        if (line.stage == Stage::closing) end(line, "the socket was closed");
    }

    static void finishConnecting(Line& line) {
        int error = line.failure;
        socklen_t size = sizeof error;
        if (error == 0) getsockopt(line.descriptor, SOL_SOCKET, SO_ERROR, &error, &size);
        if (error != 0) return end(line, strerror(error));
        Stage before = Stage::connecting;
        if (!line.stage.compare_exchange_strong(before, Stage::connected)) return;
        tell(std::exchange(line.connecting, nullptr), "");
    }

    static void receive(Line& line) {
        Socket::Received done;
        Bytes bytes;
        long count;
        {
            std::lock_guard lock(line.lock);
            // Without a reader it only looks whether the other side is still there.
            bytes.resize(line.receiving ? line.most : 1);
            count = recv(line.descriptor, bytes.data(), bytes.size(), line.receiving ? 0 : MSG_PEEK);
            if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
            if (count > 0) {
                line.unread = !line.receiving;
                done.swap(line.receiving);
            }
        }
        if (count <= 0) return end(line, count < 0 ? strerror(errno) : "");
        bytes.resize(count);
        tell(done, std::move(bytes), "");
    }

    static void send(Line& line) {
        std::deque<Line::Sending> done, failed;
        std::string error;
        {
            std::lock_guard lock(line.lock);
            error = line.flush();
            while (!line.sending.empty() && line.sending.front().sent == line.sending.front().bytes.size()) {
                done.push_back(std::move(line.sending.front()));
                line.sending.pop_front();
            }
            if (!error.empty()) failed.swap(line.sending);  // the other side is gone; what it said may still be read
        }
        for (Line::Sending& one : done) tell(one.done, "");
        for (Line::Sending& one : failed) tell(one.done, error);
    }

    /// Closing with bytes unread would reset the connection and lose what is on its way. So it says that it has no
    /// more, and passes over what comes until the other side closes too.
    static void finishSending(Line& line) {
        send(line);
        if (std::lock_guard lock(line.lock); !line.sending.empty()) return;
        shutdown(line.descriptor, SHUT_WR);
        char ignored[16384];
        long count = recv(line.descriptor, ignored, sizeof ignored, 0);
        if (count == 0 || (count < 0 && errno != EAGAIN && errno != EINTR)) end(line, "the socket was closed");
    }

    template <class... A>
    static void tell(const auto& listener, A&&... what) {
        try {
            if (listener) listener(std::forward<A>(what)...);
        } catch (const std::exception& error) {
            log::exception("socket", error);
        }
    }

    /// Everybody who waits for something hears why it ends.
    static void end(Line& line, const std::string& error) {
        Socket::Received receiving;
        std::deque<Line::Sending> sending;
        {
            std::lock_guard lock(line.lock);
            line.stage = Stage::ended;
            receiving.swap(line.receiving);
            sending.swap(line.sending);
        }
        shutdown(line.descriptor, SHUT_RDWR);
        tell(std::exchange(line.connecting, nullptr), error);
        tell(receiving, Bytes(), error);
        for (Line::Sending& one : sending)
            tell(one.done, error.empty() ? "the other side has closed the connection" : error);
    }

    static inline thread_local bool isThisThread = false;
    std::mutex lock_;
    std::vector<std::shared_ptr<Line>> starting_;
    bool running_ = false;
    int wakeUp_[2];
    Worker worker_;
};

void Socket::connect(const Address& address, int port, Done done, double seconds) {
    if (port < 0 || port > 65535) throw Error("there is no port " + std::to_string(port));
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    if (int error = getaddrinfo(address.text.c_str(), std::to_string(port).c_str(), &wanted, &found))
        throw Error(address.text + " port " + std::to_string(port) + ": " + gai_strerror(error));
    std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> target(found, freeaddrinfo);

    int descriptor = socket(target->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (descriptor < 0) throw Error(std::string("no socket: ") + strerror(errno));
    auto line = std::make_shared<Line>(descriptor);
    auto set = [&](int level, int option, int value) { setsockopt(descriptor, level, option, &value, sizeof value); };
    set(IPPROTO_TCP, TCP_NODELAY, 1);  // messages are small, and players wait for them
    // While nobody says anything, the system asks whether the other side is still there.
    set(SOL_SOCKET, SO_KEEPALIVE, 1);
    set(IPPROTO_TCP, TCP_KEEPIDLE, longestSilence / 3);
    set(IPPROTO_TCP, TCP_KEEPINTVL, longestSilence / 3);
    {
        std::lock_guard lock(lock_);
        if (closed_) throw Error("the socket was closed");
        if (line_ && line_->stage != Line::Stage::ended) throw Error("the socket is in use");
        if (::connect(descriptor, target->ai_addr, target->ai_addrlen) != 0 && errno != EINPROGRESS)
            line->failure = errno;
        line->connecting = std::move(done);
        line->deadline = after(seconds);
        line_ = line;
    }
    SocketThread::get().add(line);
}

bool Socket::isConnected() const {
    std::lock_guard lock(lock_);
    return line_ && line_->stage == Line::Stage::connected;
}

/// The connection, to start something on it.
std::shared_ptr<Socket::Line> Socket::line() const {
    std::lock_guard lock(lock_);
    if (!line_ || line_->stage != Line::Stage::connected) throw Error("the socket isn't connected");
    return line_;
}

void Socket::receive(std::size_t most, Received done) {
    std::shared_ptr<Line> now = line();
    {
        std::lock_guard lock(now->lock);
        if (now->stage == Line::Stage::ended) throw Error("the socket isn't connected");
        if (now->receiving) throw Error("the socket is already receiving");
        now->most = most;
        now->receiving = std::move(done);
        now->unread = false;
    }
    SocketThread::get().wake();
}

void Socket::send(Bytes bytes, Done done) {
    std::shared_ptr<Line> now = line();
    {
        std::lock_guard lock(now->lock);
        if (now->stage == Line::Stage::ended) throw Error("the socket isn't connected");
        now->sending.push_back({std::move(bytes), 0, std::move(done)});
        now->flush();  // at once, so that it is out when the game quits in this frame; the thread tells how it went
    }
    SocketThread::get().wake();
}

void Socket::close() { shut(false); }
void Socket::closeAfterSending() { shut(true); }

void Socket::shut(bool afterSending) {
    using Stage = Line::Stage;
    std::lock_guard lock(lock_);
    closed_ = true;
    if (!line_) return;
    line_->deadline = after(3);
    Stage stage = line_->stage;
    while (stage != Stage::ended) {
        Stage next = afterSending && stage == Stage::connected ? Stage::finishing : Stage::closing;
        if (line_->stage.compare_exchange_weak(stage, next)) break;
    }
    line_ = nullptr;
    SocketThread::get().wake();
}

void Socket::describe(ClassOf<Socket>& it) {
    it.extends<Object>();
    it.property("isConnected", &Socket::isConnected);
    it.operation("close", &Socket::close);
}
DORVO_CLASS(Socket);

}  // namespace dorvo
