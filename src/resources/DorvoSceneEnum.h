#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// The names of the load queues.
class DorvoSceneEnum {
public:
    static void init() { log::notBuiltYet("DorvoSceneEnum::init"); }
};

}  // namespace dorvo
