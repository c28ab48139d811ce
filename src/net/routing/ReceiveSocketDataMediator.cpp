/*
 * Takes each received message through fixed steps: the scripts hear its id, then of an error if
 * there is one, the server clock may be set, and the handlers run last. An error doesn't end the
 * way, so handlers see such messages too. The body has to be a received record, as it is used
 * without a check.
 */
#include "net/routing/ReceiveSocketDataMediator.h"

#include "core/DorvoTimeUtils.h"
#include "core/TimeManager.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"
#include "net/routing/Notification.h"
#include "net/routing/ServerInterface.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {

void ReceiveSocketDataMediator::receiveDataFromSocketEvent(Notification& message, bool) {
    Ref<DorvoSocketReceiveDataProxy> record = message.getBody().as<DorvoSocketReceiveDataProxy>();
    const std::int32_t id = record->getMsgHead();
    DorvoCallLuaTool::callLua("WeakNetworkMsgManager.csReceiveMsg", id);
    if (record->isErrorCode()) DorvoCallLuaTool::callLua("SocketErrorCommand.error", record);
    // Item 3 is the time only in a proper answer. With an error code above 100 it is a text, or
    // none if nothing followed, and the check of its kind keeps that from reaching the clock.
    if (flag1 && id == ServerInterface::keeyConnectMsg && record->getItemData(3).kind() == Value::Kind::int64) {
        DorvoTimeUtils::setServerTime(record->getItemData(3).int64());
        TimeManager::Instance()->startServerTime();
    }
    processorSocketData(message);
}

void ReceiveSocketDataMediator::describe(ClassOf<ReceiveSocketDataMediator>& it) {
    it.extends<DorvoCommand>();
    it.constructor();
    it.variable("flag1", &flag1);
}
DORVO_CLASS(ReceiveSocketDataMediator);

}  // namespace dorvo
