#pragma once
#include "core/DorvoManaBase.h"
#include "engine/log/Log.h"
#include "net/DorvoSocketSendDataProxy.h"

namespace dorvo {

/// One TCP connection.
class DorvoSocketManager : public DorvoManaBase {
public:
    static void describe(ClassOf<DorvoSocketManager>& it) { it.extends<DorvoManaBase>(); }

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
    static void closeAll() { log::notBuiltYet("DorvoSocketManager::closeAll"); }
};

}  // namespace dorvo
