#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// The workers that post single forms.
class SendHttpThreadPool {
public:
    static void killsAllDown() { log::notBuiltYet("SendHttpThreadPool::killsAllDown"); }
};

}  // namespace dorvo
