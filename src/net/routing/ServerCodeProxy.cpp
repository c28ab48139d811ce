#include "net/routing/ServerCodeProxy.h"

#include "config/DorvoCore.h"
#include "net/messages/ByteArray.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"
#include "net/messages/Spares.h"
#include "net/socket/DorvoSocketManager.h"

namespace dorvo {

Ref<DorvoSocketReceiveDataProxy> ServerCodeProxy::createSocketReceiveDataProxy(ByteArray& buffer) {
    Ref<DorvoSocketReceiveDataProxy> record;
    if (DorvoCore::byteArrayData_flag2) record = spares::take(DorvoSocketManager::cacheRecSockets);
    if (record) record->clear();
    else record = create<DorvoSocketReceiveDataProxy>();
    record->setByteArray(&buffer);
    record->addShortData();  // id
    record->addShortData();  // back code
    record->addShortData();  // error code
    record->addByteData2();  // whether it came deflated
    return record;
}

void ServerCodeProxy::parserError(DorvoSocketReceiveDataProxy& record) {
    // A text that can't be read may answer "" without moving on.
    for (std::int32_t before = -1; record.bytesAvailable() > 0 && record.position() != before;) {
        before = record.position();
        record.addMutableString();
    }
    trace("错误码:" + std::to_string(record.getErrorCode()) + ",协议:" + std::to_string(record.getMsgHead()));
}

void ServerCodeProxy::describe(ClassOf<ServerCodeProxy>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
}
DORVO_CLASS(ServerCodeProxy);

}  // namespace dorvo
