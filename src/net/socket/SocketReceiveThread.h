#pragma once
#include <memory>

#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class ByteArray;
class DES;
class Socket;

/// Receives on one socket in the background, and keeps the payloads for the main thread. A frame whose length can't be
/// right ends the connection; what came before it is still handed out.
class SocketReceiveThread : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<SocketReceiveThread>& it);
    explicit SocketReceiveThread(const Ref<Socket>& socket);

    /// What arrives from now on is unscrambled, when there is a key and the switch isn't 0.
    void setKey(const std::shared_ptr<const DES>& des, std::int32_t isOpenKey);
    /// Begins to receive, until the socket ends.
    void receiveSocket();
    /// The oldest payload that waits; none when none does.
    Ref<ByteArray> checkHaveCeche();

protected:
    void onEnd() override;

private:
    class Inbox;
    std::shared_ptr<Inbox> inbox_;
};

}  // namespace dorvo
