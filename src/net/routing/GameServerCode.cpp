/*
 * Reads the answers to the two keep-alives into records. Both begin with the head and a 64-bit
 * time; the game server's has a text behind it, so its parser runs the other one first and reads
 * on from there.
 */
#include "net/routing/GameServerCode.h"

#include "net/messages/ByteArray.h"
#include "net/messages/DorvoSocketReceiveDataProxy.h"

namespace dorvo {

Ref<DorvoSocketReceiveDataProxy> GameServerCode::keeyConnectMsg(ByteArray& buffer) {
    Ref<DorvoSocketReceiveDataProxy> record = chat_keeyConnectMsg(buffer);  // it begins the same
    // For an error the shared part has read the texts already, so nothing more is taken.
    if (!checkIsError(record->getErrorCode())) record->addMutableString();
    return record;
}

Ref<DorvoSocketReceiveDataProxy> GameServerCode::chat_keeyConnectMsg(ByteArray& buffer) {
    Ref<DorvoSocketReceiveDataProxy> record = createSocketReceiveDataProxy(buffer);
    // Only codes above 100 replace the body: with 100 the time is still read, with 101 the texts
    // are.
    if (checkIsError(record->getErrorCode()))
        parserError(*record);
    else
        record->addLongData();
    return record;
}

void GameServerCode::describe(ClassOf<GameServerCode>& it) {
    it.extends<ServerCodeProxy>();
    it.operation("keeyConnectMsg", &GameServerCode::keeyConnectMsg);
    it.operation("chat_keeyConnectMsg", &GameServerCode::chat_keeyConnectMsg);
}
DORVO_CLASS(GameServerCode);

void BattleServerCode::describe(ClassOf<BattleServerCode>& it) { it.extends<ServerCodeProxy>(); }
DORVO_CLASS(BattleServerCode);

}  // namespace dorvo
