#pragma once
#include "net/routing/DorvoCommand.h"

namespace dorvo {

/// Hears every message of both connections: tells the scripts that one has come and whether it is an error, then routes
/// it to its handlers.
class ReceiveSocketDataMediator : public DorvoCommand {
public:
    static void describe(ClassOf<ReceiveSocketDataMediator>& it);
    void receiveDataFromSocketEvent(Notification& message, bool isMain) override;

    static inline bool flag1 = false;  // the game server's keep-alive sets the server clock
};

}  // namespace dorvo
