#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// Dumps the counters of the running game.
class PrintProfile {
public:
    static void gameInfo() { log::notBuiltYet("PrintProfile::gameInfo"); }
};

}  // namespace dorvo
