#pragma once
#include <deque>
#include <future>
#include <string>
#include <vector>

#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class Socket;

/// Sends debug text to a server on a developer's machine: the type in decimal, "~", and the body. A script makes one:
///
///     ProfilerUpload.address = "192.168.1.20"
///     ProfilerUpload.New():connectProfilerServer()
///
/// From then on the overlay's window sends its counters there in place of showing them. Only connecting holds up the
/// game, for `timeOut` at most, and after a failed attempt it doesn't try again by itself.
class ProfilerUpload : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<ProfilerUpload>& it);

    /// The types that the framework sends. Scripts choose their own.
    static constexpr std::int32_t counters = 1, device = 2, roots = 3;

    /// The first message tells about the device.
    void connectProfilerServer();
    void closeProfilerSever();
    bool isConnected() const { return bool(clientSocket); }

    /// Nothing happens without a connection. When sending has failed, or the server has taken nothing for `timeOut`,
    /// it closes and connects again two seconds later.
    void sendMsg(std::int32_t type, const std::string& text);
    /// Each line is followed by a line feed and "!".
    void sendMsg(std::int32_t type, const std::vector<std::string>& lines);
    void later_connect(const Arguments&) { connectProfilerServer(); }

    static Ref<ProfilerUpload> instance;              ///< the first that has tried to connect
    static inline std::string address = "127.0.0.1";  ///< in numbers: a name is not looked up
    static inline std::int32_t port = 9123;
    static inline double timeOut = 5;  // seconds

protected:
    void onEnd() override;

private:
    static Ref<Socket> connectedSocket();
    bool hasSendFailed();
    void closeAndRetry();

    struct Sending {
        std::future<std::string> error;
        double since;
    };
    Ref<Socket> clientSocket;
    std::deque<Sending> sending_;
};

}  // namespace dorvo
