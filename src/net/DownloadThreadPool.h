#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// The workers that download files.
class DownloadThreadPool {
public:
    static void checkTimeout() { log::notBuiltYet("DownloadThreadPool::checkTimeout"); }
    static void killsAllDown() { log::notBuiltYet("DownloadThreadPool::killsAllDown"); }
};

}  // namespace dorvo
