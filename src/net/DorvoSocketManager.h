#pragma once
#include <algorithm>

#include "core/DorvoManaBase.h"
#include "engine/log/Log.h"
#include "net/ByteArray.h"
#include "net/DorvoSocketReceiveDataProxy.h"
#include "net/DorvoSocketSendDataProxy.h"

namespace dorvo {

/// One TCP connection.
class DorvoSocketManager : public DorvoManaBase {
public:
    static void describe(ClassOf<DorvoSocketManager>& it) {
        it.extends<DorvoManaBase>();
        it.variable("cacheSendSockets", &cacheSendSockets);
    }

    /// An empty message of this id.
    static Ref<DorvoSocketSendDataProxy> getSocketSendData(std::int16_t messageId, std::int16_t back) {
        log::notBuiltYet("DorvoSocketManager::getSocketSendData");
        return create<DorvoSocketSendDataProxy>();
    }
    /// False when it isn't connected.
    bool sendDataProxy(const Ref<DorvoSocketSendDataProxy>& message) {
        log::notBuiltYet("DorvoSocketManager::sendDataProxy");
        return false;
    }
    bool isConnect() const { return false; }
    void setKey(const Bytes& key) { log::notBuiltYet("DorvoSocketManager::setKey"); }
    void setOenKey(std::int32_t on) { log::notBuiltYet("DorvoSocketManager::setOenKey"); }
    /// The message whose body a buffer holds.
    static Ref<DorvoSocketReceiveDataProxy> receiveProxy(ByteArray& buffer) {
        log::notBuiltYet("DorvoSocketManager::receiveProxy");
        return create<DorvoSocketReceiveDataProxy>();
    }
    /// Takes back a message that wasn't sent, to be used for another. One that is there already isn't taken twice: two
    /// later messages would share it.
    static void recycle(const Ref<DorvoSocketSendDataProxy>& message) {
        if (message && std::find(cacheSendSockets.begin(), cacheSendSockets.end(), message) == cacheSendSockets.end())
            cacheSendSockets.push_back(message);
    }
    static inline std::vector<Ref<DorvoSocketSendDataProxy>> cacheSendSockets;
    static void closeAll() { log::notBuiltYet("DorvoSocketManager::closeAll"); }
};

}  // namespace dorvo
