#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace dorvo::testing {

/// The other side of a game's connection, on this machine. It shares no code with the client's codec, and has no
/// thread: whenever it waits for the client, it runs the game's frames.
class GameServer {
public:
    /// What the client has sent, unscrambled and inflated.
    struct Message {
        int id, back;
        bool wasDeflated;
        std::size_t payloadBytes;
        std::string body;
    };

    GameServer();
    ~GameServer();
    int port() const { return port_; }

    /// Takes the next client, in the place of the one before. False when none comes.
    bool accept();
    void send(const std::string& bytes);
    /// As much as the system takes at once; answers how much that was.
    std::size_t offer(const std::string& bytes);
    /// None when the client has closed, or sends nothing for so long.
    std::optional<Message> receive(double seconds = 20);
    /// For clients that send plain text: all up to an ending, and that too. Empty when it doesn't come.
    std::string receiveUpTo(const std::string& ending);
    void hangUp();
    /// From now on connections are refused.
    void stopListening();
    /// From now on nobody is answered at all.
    void stall();

    /// A whole frame, scrambled when there is a key.
    std::string frame(int id, const std::string& body = {}, int error = 0, bool isDeflated = false) const;
    std::string frameOf(std::string payload) const;
    // Fields.
    static std::string number(std::int64_t value, int bytes);
    static std::string text(const std::string& text) { return number(text.size(), 2) + text; }
    static std::string deflated(const std::string& bytes);

    std::string key;

private:
    std::string scrambled(std::string payload) const;

    int listener_, client_ = -1, filler_ = -1, port_;
    std::string received_;
};

}  // namespace dorvo::testing
