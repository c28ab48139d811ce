#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// The workers that unzip packages.
class UnZipThread {
public:
    static void killsAllDown() { log::notBuiltYet("UnZipThread::killsAllDown"); }
};

}  // namespace dorvo
