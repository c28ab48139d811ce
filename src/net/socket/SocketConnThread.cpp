#include "net/socket/SocketConnThread.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/net/Socket.h"

namespace dorvo {
namespace {

/// The two versions of addresses take turns, each in its own order. Or a host with three addresses of a version that
/// this network doesn't carry would use up all attempts.
std::vector<Address> inTurns(std::vector<Address> addresses) {
    for (auto next = addresses.begin() + 1; next < addresses.end(); ++next) {
        auto other = std::ranges::find(next, addresses.end(), !next[-1].isVersion6, &Address::isVersion6);
        if (other != addresses.end()) std::rotate(next, other, other + 1);
    }
    return addresses;
}

}  // namespace

/// The attempts to reach one host. One follows from the end of the other, on whichever thread that is told.
class SocketConnThread::Cycle : public std::enable_shared_from_this<Cycle> {
public:
    /// What the main thread logs, and then reports.
    struct Note {
        std::string line;
        bool isWarning = false;
        std::optional<Report> report;
    };

    Cycle(std::int32_t port, double seconds) : serverPort(port), seconds_(seconds) {}

    void begin(std::vector<Address> addresses) {
        if (addresses.empty()) return note({"the host is unknown", true, Report{Report::failed}});
        addresses_ = inTurns(std::move(addresses));
        reconnect();
    }

    std::optional<Note> nextNote() {
        std::lock_guard lock(lock_);
        if (notes_.empty()) return {};
        Note oldest = std::move(notes_.front());
        notes_.pop_front();
        return oldest;
    }

    const Ref<Socket> clientSocket = create<Socket>();

private:
    static constexpr std::size_t attempts = 3;

    void reconnect() {
        if (reconn_index == attempts) return note({"server closed", true, Report{Report::failed}});
        const Address& ipAddress = addresses_[reconn_index++ % addresses_.size()];
        note({"connect, / " + ipAddress.text + " / " + std::to_string(serverPort)});
        try {
            auto done = [self = shared_from_this()](const std::string& error) { self->connectCallback(error); };
            clientSocket->connect(ipAddress, serverPort, done, seconds_);
        } catch (const Error& error) {
            // A phone without IPv6 has no socket for such an address; the host's next one may do.
            if (addresses_.size() > 1)
                retry(error.what());
            else
                note({error.what(), true, Report{Report::failed}});
        }
    }

    void connectCallback(const std::string& error) {
        if (error.empty())
            note({"connectSuccess, / True", false, Report{Report::connected}});
        else
            retry(error);
    }

    void retry(const std::string& error) {
        const std::string reconnstr = "重连(" + std::to_string(reconn_index) + "/3)";
        note({error, true, Report{Report::retrying, reconnstr}});
        reconnect();
    }

    void note(Note note) {
        std::lock_guard lock(lock_);
        notes_.push_back(std::move(note));
    }

    const std::int32_t serverPort;
    const double seconds_;
    std::vector<Address> addresses_;
    std::size_t reconn_index = 0;  // attempts begun
    std::mutex lock_;
    std::deque<Note> notes_;
};

void SocketConnThread::connSocket(const std::string& host, std::int32_t port) {
    endCycle();
    cycle_ = std::make_shared<Cycle>(port, attemptSeconds);
    if (std::optional<Address> address = Address::parse(host)) return cycle_->begin({*address});
    // Without a network a look-up takes many seconds, and it can't be cut short. So it isn't a `Worker`, for which the
    // end of the program would wait; it has only its own data.
    std::packaged_task<std::vector<Address>()> lookUp([host, ask = resolve] { return ask(host); });
    std::future<std::vector<Address>> answer = lookUp.get_future();
    std::thread(std::move(lookUp)).detach();
    lookUp_ = std::move(answer);
}

std::optional<SocketConnThread::Report> SocketConnThread::nextReport() {
    if (cycle_ && lookUp_.valid() && lookUp_.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        cycle_->begin(lookUp_.get());
    while (std::optional<Cycle::Note> note = cycle_ ? cycle_->nextNote() : std::nullopt) {
        if (note->isWarning)
            LogWarning(note->line);
        else
            trace(note->line);
        if (note->report) return note->report;
    }
    return {};
}

Ref<Socket> SocketConnThread::clientSocket() const { return cycle_ ? cycle_->clientSocket : nullptr; }

bool SocketConnThread::isConneted() const { return cycle_ && cycle_->clientSocket->isConnected(); }

void SocketConnThread::endCycle() {
    lookUp_ = {};
    if (std::shared_ptr<Cycle> ended = std::exchange(cycle_, nullptr)) ended->clientSocket->closeAfterSending();
}

void SocketConnThread::onEnd() {
    endCycle();
    DorvoDyBehaviour::onEnd();
}

void SocketConnThread::describe(ClassOf<SocketConnThread>& it) {
    it.extends<DorvoDyBehaviour>();
    it.holds(&SocketConnThread::cycle_);
}
DORVO_CLASS(SocketConnThread);

}  // namespace dorvo
