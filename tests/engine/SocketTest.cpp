/*
 * Runs the engine's socket against a real TCP listener on the loopback address, within one
 * process. The fixture opens the listener, and connect() joins the engine's socket to it and keeps
 * the other end as a plain descriptor, so a test plays the server with system calls. Completions
 * write into Notes, which is locked because they may run on another thread, and the test waits
 * there before it compares what was said and in which order.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <linux/filter.h>
#include <sys/socket.h>
#include <unistd.h>

#include <condition_variable>
#include <future>

#include "engine/net/Socket.h"
#include "engine/object/ClassOf.h"
#include "engine/threads/Worker.h"

namespace dorvo {
namespace {

/// What the completions said, in order.
class Notes {
public:
    void add(const std::string& note) {
        std::lock_guard lock(lock_);
        notes_.push_back(note);
        changed_.notify_all();
    }
    // Returns once count notes are there, or after five seconds with what there is, so that a
    // missing completion fails the caller's comparison and doesn't hang the test. The result can
    // hold more than count notes.
    std::vector<std::string> wait(std::size_t count) {
        std::unique_lock lock(lock_);
        changed_.wait_for(lock, std::chrono::seconds(5), [&] { return notes_.size() >= count; });
        return notes_;
    }

private:
    std::mutex lock_;
    std::condition_variable changed_;
    std::vector<std::string> notes_;
};

class SocketTest : public ::testing::Test {
protected:
    SocketTest() {
        // Port 0 lets the system choose a free one, which getsockname reads back after the bind.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 4);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
    }
    ~SocketTest() override {
        if (peer >= 0) close(peer);
        close(listener);
    }
    void connect() {
        socket->connect({"127.0.0.1"}, port, [this](const std::string& error) { notes.add("connected" + error); });
        peer = accept(listener, nullptr, nullptr);
        ASSERT_EQ(notes.wait(1), std::vector<std::string>{"connected"});
    }
    void receiveAll() {
        // Each completion asks for the next piece, and the chain stops at the first one without
        // bytes. The note is added before the next request, so the notes keep the order of the
        // stream.
        socket->receive(2048, [this](Bytes bytes, const std::string& error) {
            notes.add(std::string(bytes.begin(), bytes.end()) + error);
            if (!bytes.empty()) receiveAll();
        });
    }
    bool becomesUnconnected() {
        for (int i = 0; i < 500 && socket->isConnected(); ++i) usleep(10'000);
        return !socket->isConnected();
    }

    int listener = ::socket(AF_INET, SOCK_STREAM, 0), peer = -1, port = 0;
    Notes notes;
    Ref<Socket> socket = create<Socket>();
};

TEST_F(SocketTest, SendsKeepTheirOrderWhenTheSystemTakesOnlyPart) {
    connect();
    std::string expected, received;
    for (int i = 0; i < 20; ++i) {
        // Twenty frames of 500,000 bytes make 10 MB, all sent before the peer reads anything, so
        // they have to queue. Each frame is filled with its own letter, so frames that were
        // swapped or mixed would show in the comparison.
        std::string frame(500'000, static_cast<char>('a' + i));
        expected += frame;
        socket->send(Bytes(frame.begin(), frame.end()),
                     [this, i](const std::string& error) { notes.add(std::to_string(i) + error); });
    }
    std::vector<char> block(100'000);
    while (received.size() < expected.size()) {
        long count = recv(peer, block.data(), block.size(), 0);
        ASSERT_GT(count, 0);
        received.append(block.data(), count);
    }
    EXPECT_TRUE(received == expected);
    auto order = notes.wait(21);
    ASSERT_EQ(order.size(), 21u);
    // The note at 0 is "connected", so the completion of send i stands at i + 1.
    for (int i = 0; i < 20; ++i) EXPECT_EQ(order[i + 1], std::to_string(i));
}

TEST_F(SocketTest, WhatTheOtherSideSentBeforeItClosedStillArrives) {
    connect();
    EXPECT_TRUE(socket->isConnected());
    ::send(peer, "last words", 10, 0);
    close(std::exchange(peer, -1));
    // Gives both the words and the close time to arrive before the first read is asked for.
    usleep(50'000);
    receiveAll();
    EXPECT_EQ(notes.wait(3), (std::vector<std::string>{"connected", "last words", ""}));
    EXPECT_FALSE(socket->isConnected());
    EXPECT_THROW(socket->send({1}, nullptr), Error);
}

TEST_F(SocketTest, TheEndOfTheProgramWaitsForWhatWasSentBeforeAClose) {
    connect();
    const long sent = 8 << 20;  // more than the system takes at once
    socket->send(Bytes(sent), nullptr);
    socket->closeAfterSending();
    // The reading needs a thread of its own, because joinAll holds this one until the bytes are
    // gone. It starts 20 ms late, so the wait begins with data still unsent.
    std::future<long> received = std::async(std::launch::async, [&] {
        usleep(20'000);
        std::vector<char> all(sent);
        return recv(peer, all.data(), all.size(), MSG_WAITALL);
    });
    EXPECT_TRUE(Worker::joinAll(20));
    EXPECT_EQ(received.get(), sent);
}

TEST_F(SocketTest, ACloseIsNoticedWithoutReading) {
    connect();
    close(std::exchange(peer, -1));
    EXPECT_TRUE(becomesUnconnected());
}

TEST_F(SocketTest, ADeadNetworkIsNoticedButAServerThatTakesNothingStays) {
    Socket::longestSilence = 3;
    struct {
        std::size_t sent;
        bool isCutOff;
        Ref<Socket> socket = create<Socket>();
        int peer = -1;
    } cases[] = {{0, true}, {1, true}, {0, false}, {20 << 20, false}};
    // Two connections are cut off, one idle and one with a byte that nobody confirms. The other
    // two have a living peer that reads nothing, one idle and one with 20 MB waiting. Only the
    // first two may be given up.
    for (auto& one : cases) {
        one.socket->connect({"127.0.0.1"}, port, nullptr);
        one.peer = accept(listener, nullptr, nullptr);
        while (!one.socket->isConnected()) usleep(1000);
        // A socket filter returns how many bytes of a packet to keep. Returning 0 drops each one,
        // so the peer's side neither hears nor confirms anything, as if the network were gone.
        sock_filter nothing{BPF_RET | BPF_K, 0, 0, 0};
        const sock_fprog lets{1, &nothing};
        if (one.isCutOff) setsockopt(one.peer, SOL_SOCKET, SO_ATTACH_FILTER, &lets, sizeof lets);
        if (one.sent > 0) one.socket->send(Bytes(one.sent), nullptr);
    }
    sleep(8);  // by then the system asks a server that takes nothing less often than every three seconds
    for (auto& one : cases) {
        EXPECT_NE(one.socket->isConnected(), one.isCutOff) << one.sent;
        close(one.peer);
    }
}

TEST_F(SocketTest, ClosingEndsWhatIsPendingOnce) {
    connect();
    receiveAll();
    socket->close();
    EXPECT_FALSE(socket->isConnected());
    EXPECT_EQ(notes.wait(2), (std::vector<std::string>{"connected", "the socket was closed"}));
    EXPECT_THROW(socket->connect({"127.0.0.1"}, port, nullptr), Error);
    char none;
    // A result of 0 is the orderly end of the stream; a reset connection would give -1.
    EXPECT_EQ(recv(peer, &none, 1, 0), 0);
}

TEST_F(SocketTest, OneSocketTriesAgainFromItsOwnCompletion) {
    close(std::exchange(listener, -1));
    int attempts = 0;
    std::function<void(const std::string&)> retry = [&](const std::string& error) {
        // This is worked out before the note is added, because attempts and retry are locals that
        // the test's thread may destroy once it has seen the third note. Attempts 1 and 2 connect
        // again, and 3 doesn't.
        bool again = ++attempts < 3;
        notes.add(error);  // after the last one the test may be over
        if (again) socket->connect({"127.0.0.1"}, port, retry);
    };
    socket->connect({"127.0.0.1"}, port, retry);
    EXPECT_EQ(notes.wait(3), std::vector<std::string>(3, "Connection refused"));
}

TEST(AddressTest, TellsAddressesFromNames) {
    struct {
        const char* text;
        const char* parsed;
        bool isVersion6;
    } cases[] = {{"127.0.0.1", "127.0.0.1", false},
                 {"::1", "::1", true},
                 {"0:0::1", "::1", true},
                 {"localhost", nullptr, false},
                 {"", nullptr, false}};
    for (auto& one : cases) {
        auto address = Address::parse(one.text);
        ASSERT_EQ(address.has_value(), one.parsed != nullptr) << one.text;
        // The comparison is skipped when there is no address, so the null text of those cases is
        // never made into one.
        EXPECT_TRUE(!address || *address == (Address{one.parsed, one.isVersion6})) << one.text;
    }
    EXPECT_FALSE(Address::resolve("localhost").empty());
    EXPECT_TRUE(Address::resolve("").empty());
}

}  // namespace
}  // namespace dorvo
