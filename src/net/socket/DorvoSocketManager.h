#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/DorvoManaBase.h"

namespace dorvo {

class ByteArray;
class DES;
class DorvoSocketReceiveDataProxy;
class Notification;
class Socket;
class SocketConnThread;
class SocketReceiveThread;
class SocketSendThread;

/// One connection to a server, the game's or the chat's. Each frame it hands up to five messages to their parsers and
/// handlers. Its events:
///
///     "onReconnectEvent"   an attempt has failed; `data` is the text for the player
///     "onErrorEvent"       so has the third, or the host is unknown
///     "onCompleteEvent"    it is connected
///     "onDisconnectEvent"  it is lost, a second after all that the server said was handed out; `data`, `data2`: where
///
/// Listeners and handlers may close it, connect anew or quit.
class DorvoSocketManager : public DorvoManaBase {
public:
    static void describe(ClassOf<DorvoSocketManager>& it);

    /// From any state. What belongs to an earlier socket is dropped; the key stays.
    void conn(const std::string& host, std::int32_t port);
    void reconn() { conn(std::string(serverURL), serverPort); }
    /// What was sent before still goes out. The key is forgotten, its switch isn't. `del` takes it off `socketList`.
    void close(bool del);
    static void closeAll();
    bool isConneted() const;
    void dispatchErrorEvent();
    std::int32_t getCurrentFrame() const;

    /// With a key, whatever is sent is scrambled.
    void setKey(const Bytes& key);
    /// At 0 nothing that arrives is unscrambled; at 1 the game connection waits for its key.
    void setOenKey(std::int32_t keySwitch);

    /// A message with nothing in it yet but its id and back code.
    static Ref<DorvoSocketSendDataProxy> getSocketSendData(std::int16_t messageId, std::int16_t back);
    /// False when it isn't connected. Either way the record is used up, and sending it again is refused.
    bool sendDataProxy(const Ref<DorvoSocketSendDataProxy>& message);
    /// Takes back a record that has served, for another message.
    static void recycle(const Ref<DorvoSocketSendDataProxy>& message);

    /// What it does each frame from `conn` to `close`.
    void step(const Arguments& = {});
    void dispatchMsg(Ref<ByteArray> payload);
    /// None for an id that nobody knows or parses.
    static Ref<DorvoSocketReceiveDataProxy> parserSocketData(std::int16_t id, const Ref<ByteArray>& payload);
    /// The records of this id belong to their handlers: they aren't cleared and used again.
    static void addCacheRecProxy(std::int16_t id);

    // Each asks the scripts for a list of ids, once in a run.
    /// Those whose traffic isn't logged.
    static void initIgnSocket();
    static void get_sendSocketNeedEncrypt();
    static void get_recSocketNeedEncrypt();

    std::string serverURL;
    std::int32_t serverPort = 0;
    bool isMainSocket = false;
    Ref<Socket> clientSocket;  // from the success on
    Ref<SocketConnThread> connThread;
    Ref<SocketReceiveThread> recThread;
    Ref<SocketSendThread> sendThread;

    static inline bool needCompress = true;       // whether deflated payloads are inflated
    static inline std::int32_t confirmPopId = 0;  // for the scripts
    static std::vector<Ref<DorvoSocketManager>> socketList;
    static std::vector<Ref<DorvoSocketSendDataProxy>> cacheSendSockets;
    static std::vector<Ref<DorvoSocketReceiveDataProxy>> cacheRecSockets;

protected:
    void onMade() override;
    void onEnd() override;

private:
    void enterList();
    void dropStream();
    void handOutKey();
    void hearOfConnecting();
    void onConnected();
    bool handOutMessages();
    void watchForLoss();
    void notify(std::int16_t id, const Ref<DorvoSocketReceiveDataProxy>& record);

    Ref<Notification> notification_;  // one serves message after message
    std::shared_ptr<const DES> des;
    std::int32_t isOpenKey = 1;
    std::int32_t frameId = 0;
    bool startCheckIsDisconnect = false;
    std::int32_t disconn_total = -1;  // frames since it was lost
};

}  // namespace dorvo
