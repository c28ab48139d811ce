#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "engine/net/Address.h"
#include "engine/object/Value.h"

namespace dorvo {

/// A TCP connection that works in the background. Any thread may use it. Whoever starts something hears of its end
/// exactly once, on a thread that all sockets share: the error is empty when it went well.
class Socket : public Object {
public:
    using Done = std::function<void(const std::string& error)>;
    /// No bytes and no error: the other side has closed the connection.
    using Received = std::function<void(Bytes bytes, const std::string& error)>;

    Socket() = default;
    ~Socket() override { close(); }
    static void describe(ClassOf<Socket>& it);

    /// A new attempt, after one that failed too. Fails at once when it can't even begin. It gives up after so many
    /// seconds of real time.
    void connect(const Address& address, int port, Done done, double seconds = 5);
    /// The next bytes, at most `most`. One at a time.
    void receive(std::size_t most, Received done);
    /// All of them, behind those that were sent before.
    void send(Bytes bytes, Done done);
    /// False as soon as the other side has closed and all it sent is read, whether somebody waits for more or not;
    /// where the network is gone, half a minute later.
    bool isConnected() const;
    static inline int longestSilence = 28;  ///< seconds in which the other side answers nothing
    /// For good: what is pending ends with an error.
    void close();
    /// The same, but what was sent before still goes out, for a few seconds at most; for one when the program ends.
    void closeAfterSending();

protected:
    void releaseHeld() override { close(); }

private:
    friend class SocketThread;
    struct Line;  // one attempt and the connection that comes of it
    std::shared_ptr<Line> line() const;
    void shut(bool afterSending);

    mutable std::mutex lock_;
    std::shared_ptr<Line> line_;
    bool closed_ = false;
};

}  // namespace dorvo
