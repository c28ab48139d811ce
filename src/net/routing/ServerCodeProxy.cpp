#include "net/routing/ServerCodeProxy.h"

#include "config/DorvoCore.h"
#include "net/messages/ByteArray.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"
#include "net/messages/Spares.h"
#include "net/socket/DorvoSocketManager.h"

namespace dorvo {

// An empty text is two bytes on the wire and a whole item here: a few packed kilobytes could ask for millions.
constexpr std::int32_t mostItemsOfAnError = 1000;

Ref<DorvoSocketReceiveDataProxy> ServerCodeProxy::createSocketReceiveDataProxy(ByteArray& buffer) {
    Ref<DorvoSocketReceiveDataProxy> record;
    if (DorvoCore::byteArrayData_flag2) record = spares::take(DorvoSocketManager::cacheRecSockets);
    if (record)
        record->clear();
    else
        record = create<DorvoSocketReceiveDataProxy>();
    record->setByteArray(&buffer);
    record->addShortData();  // id
    record->addShortData();  // back code
    record->addShortData();  // error code
    record->addByteData2();  // whether it came deflated
    return record;
}

void ServerCodeProxy::parserError(DorvoSocketReceiveDataProxy& record) {
    while (record.bytesAvailable() > 0 && record.size() < mostItemsOfAnError) {
        const std::int32_t before = record.position();
        record.addMutableString();
        if (record.position() == before) break;  // a text that can't be read may answer "" without moving on
    }
    trace("错误码:" + std::to_string(record.getErrorCode()) + ",协议:" + std::to_string(record.getMsgHead()));
}

void ServerCodeProxy::describe(ClassOf<ServerCodeProxy>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
}
DORVO_CLASS(ServerCodeProxy);

}  // namespace dorvo
