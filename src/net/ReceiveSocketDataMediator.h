#pragma once
#include "engine/log/Log.h"
#include "net/DorvoCommand.h"

namespace dorvo {

/// Hears every decoded message of the game server and routes it on.
class ReceiveSocketDataMediator : public DorvoCommand {
public:
    static void describe(ClassOf<ReceiveSocketDataMediator>& it) { it.extends<DorvoCommand>(); }
};

}  // namespace dorvo
