/*
 * Plays the server for a game client over a loopback TCP socket, in the same thread as the game.
 * Its sockets don't block, except the one that stall() uses, and each wait runs frames so that the
 * client can get on. Bytes from the client gather in `received_`, from which receive() cuts whole
 * frames and receiveUpTo() cuts text. Frames for the client are built by frame() and go out
 * through send() or offer(). A test calls accept() before it exchanges anything.
 */
#include "support/GameServer.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <utility>

#include "support/Frames.h"

namespace dorvo::testing {
namespace {

sockaddr_in addressOf(int port) { return {AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}}; }

// Reads big-endian: the bytes 1 and 2 give 1 << 8 | 2 = 258. The bytes are taken as unsigned, or
// those from 128 up would spoil the value.
std::size_t numberAt(const std::string& bytes, std::size_t start, std::size_t count) {
    std::size_t value = 0;
    for (unsigned char byte : bytes.substr(start, count)) value = value << 8 | byte;
    return value;
}

void drop(int& descriptor) {
    // Leaves -1 behind, so dropping twice closes nothing twice.
    if (descriptor >= 0) close(std::exchange(descriptor, -1));
}

}  // namespace

GameServer::GameServer() : listener_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    sockaddr_in address = addressOf(0);
    socklen_t size = sizeof address;
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener_, 64);
    // Binding to port 0 lets the system choose a free port; this reads back which one it was.
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
}

GameServer::~GameServer() {
    for (int* descriptor : {&client_, &filler_, &listener_}) drop(*descriptor);
}

bool GameServer::accept() {
    hangUp();
    // What the client before had sent must not run into the new one's first frame.
    received_.clear();
    auto hasCome = [&] { return (client_ = accept4(listener_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0; };
    if (!framesUntil(hasCome, 20)) return false;
    int atOnce = 1;
    setsockopt(client_, IPPROTO_TCP, TCP_NODELAY, &atOnce, sizeof atOnce);
    return true;
}

std::size_t GameServer::offer(const std::string& bytes) {
    // A send that fails counts as 0 bytes. MSG_NOSIGNAL keeps a closed connection from ending the
    // test process with SIGPIPE.
    return std::max<long>(::send(client_, bytes.data(), bytes.size(), MSG_NOSIGNAL), 0);
}

void GameServer::send(const std::string& bytes) {
    std::size_t sent = 0;
    // Each round goes on from what the system took so far; EPIPE ends the wait early because the
    // client has gone.
    framesUntil([&] { return (sent += offer(bytes.substr(sent))) == bytes.size() || errno == EPIPE; }, 20);
}

std::optional<GameServer::Message> GameServer::receive(double seconds) {
    // The length in front counts its own four bytes: a payload of 7 bytes is announced as 11.
    auto isWhole = [&] { return received_.size() >= 4 && received_.size() >= numberAt(received_, 0, 4); };
    auto hasEnded = [&] {
        char bytes[65536];
        long count = 1;
        while (!isWhole() && (count = recv(client_, bytes, sizeof bytes, 0)) > 0) received_.append(bytes, count);
        // A count of 0 means that the client has closed. With nothing to read yet it is -1, and
        // the wait goes on.
        return isWhole() || count == 0;
    };
    if (!framesUntil(hasEnded, seconds) || !isWhole()) return {};

    std::string payload = scrambled(received_.substr(4, numberAt(received_, 0, 4) - 4));
    // Only this frame goes; bytes of the next one stay for the next call.
    received_.erase(0, payload.size() + 4);
    // The payload opens with five bytes: two of id, two of `back` and the deflate flag.
    // `payloadBytes` includes them and is the size before inflating.
    Message message{static_cast<int>(numberAt(payload, 0, 2)), static_cast<int>(numberAt(payload, 2, 2)),
                    payload[4] == 1, payload.size(), payload.substr(5)};
    if (message.wasDeflated) {
        std::string plain(1 << 20, '\0');
        uLongf size = plain.size();
        uncompress(reinterpret_cast<Bytef*>(plain.data()), &size, reinterpret_cast<const Bytef*>(message.body.data()),
                   message.body.size());
        message.body = plain.substr(0, size);
    }
    return message;
}

std::string GameServer::receiveUpTo(const std::string& ending) {
    auto hasCome = [&] {
        char bytes[65536];
        for (long count; (count = recv(client_, bytes, sizeof bytes, 0)) > 0;) received_.append(bytes, count);
        return received_.find(ending) != received_.npos;
    };
    if (!framesUntil(hasCome, 20)) return {};
    std::string text = received_.substr(0, received_.find(ending) + ending.size());
    received_.erase(0, text.size());
    return text;
}

void GameServer::hangUp() { drop(client_); }
void GameServer::stopListening() { drop(listener_); }

void GameServer::stall() {
    // With its queue full, the system lets newcomers wait.
    listen(listener_, 0);
    // Never accepted, this connection keeps the one place in the queue for as long as `filler_` is
    // open.
    filler_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address = addressOf(port_);
    connect(filler_, reinterpret_cast<sockaddr*>(&address), sizeof address);
}

std::string GameServer::frame(int id, const std::string& body, int error, bool isDeflated) const {
    // Seven bytes precede the body here, two more than in the client's frames, for the error. With
    // the body "ab" the payload has 9 bytes and the frame 13.
    return frameOf(number(id, 2) + number(0, 2) + number(error, 2) + number(isDeflated, 1) +
                   (isDeflated ? deflated(body) : body));
}

std::string GameServer::frameOf(std::string payload) const {
    // The length stays unscrambled, since the reader needs it to know where the frame ends.
    return number(payload.size() + 4, 4) + scrambled(payload);
}

std::string GameServer::number(std::int64_t value, int bytes) {
    std::string written;
    while (bytes-- > 0) written += static_cast<char>(value >> 8 * bytes);
    return written;
}

std::string GameServer::deflated(const std::string& bytes) {
    uLongf size = compressBound(bytes.size());
    std::string packed(size, '\0');
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
             bytes.size());
    return packed.substr(0, size);
}

// XORs with the key, which is its own inverse, so the same method serves both directions. The key
// skips one byte after each block: with 4 key bytes and 10 of payload a block is 3, and the key
// indices run 0 1 2, 0 1 2, 0 1 2 3. The minimum stops a further skip in the remainder. An empty
// payload makes the block 0, but then the loop never divides by it.
std::string GameServer::scrambled(std::string payload) const {
    if (key.empty()) return payload;
    std::size_t block = (payload.size() + key.size() - 1) / key.size();
    for (std::size_t i = 0; i < payload.size(); ++i)
        payload[i] ^= key[(i + std::min(i / block, block - 1)) % key.size()];
    return payload;
}

}  // namespace dorvo::testing
