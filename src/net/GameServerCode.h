#pragma once
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// Reads the game server's messages.
class GameServerCode : public Object {
public:
    static void describe(ClassOf<GameServerCode>& it) { it.extends<Object>(); }
};

}  // namespace dorvo
