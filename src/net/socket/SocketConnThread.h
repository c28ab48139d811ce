#pragma once
#include <future>
#include <memory>
#include <optional>
#include <vector>

#include "core/DorvoDyBehaviour.h"
#include "engine/net/Address.h"

namespace dorvo {

class Socket;

/// Connects in the background: looks the host up, then tries three times, each time at its next address. The socket is
/// its own, and ends with it or with the next cycle.
class SocketConnThread : public DorvoDyBehaviour {
public:
    struct Report {
        enum Kind { connected, retrying, failed } kind;
        std::string retryText;
    };
    static void describe(ClassOf<SocketConnThread>& it);
    ~SocketConnThread() override { endCycle(); }

    /// Begins a new cycle. Nothing more is heard of the one before.
    void connSocket(const std::string& host, std::int32_t port);
    /// What has happened, in its order: one thing a call.
    std::optional<Report> nextReport();
    Ref<Socket> clientSocket() const;
    bool isConneted() const;

    static inline double attemptSeconds = 5;
    /// Who knows the addresses of a host's name. It is asked in the background.
    static inline std::vector<Address> (*resolve)(const std::string& host) = &Address::resolve;

protected:
    void onEnd() override;

private:
    class Cycle;
    void endCycle();

    std::shared_ptr<Cycle> cycle_;
    std::future<std::vector<Address>> lookUp_;
};

}  // namespace dorvo
