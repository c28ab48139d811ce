#pragma once
#include "net/routing/ServerCodeProxy.h"

namespace dorvo {

/// Parses the answers to the keep-alives. Item 3 of each is the server's time in milliseconds.
class GameServerCode : public ServerCodeProxy {
public:
    static void describe(ClassOf<GameServerCode>& it);

    Ref<DorvoSocketReceiveDataProxy> keeyConnectMsg(ByteArray& buffer);
    Ref<DorvoSocketReceiveDataProxy> chat_keeyConnectMsg(ByteArray& buffer);
};

/// The place for parsers of the battle server's messages; the scripts parse them all.
class BattleServerCode : public ServerCodeProxy {
public:
    static void describe(ClassOf<BattleServerCode>& it);
};

}  // namespace dorvo
