#pragma once
#include <memory>

#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class ByteArray;
class DES;
class Socket;

/// Scrambles payloads, frames them and sends them on one socket, whole and in their order.
class SocketSendThread : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<SocketSendThread>& it);
    SocketSendThread(const Ref<Socket>& socket, bool isChat) : socket_(socket), isChat(isChat) {}

    void setKey(const std::shared_ptr<const DES>& key, std::int32_t keySwitch);
    /// While the game connection waits for its key, it drops every message but the one that asks for it.
    void sendSocket(const ByteArray& payload, std::int16_t id);

private:
    Ref<Socket> socket_;
    const bool isChat;
    std::shared_ptr<const DES> des;
    std::int32_t isOpenKey = 1;
};

}  // namespace dorvo
