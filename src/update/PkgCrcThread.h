#pragma once
#include "core/ThreadBase.h"
#include "engine/log/Log.h"

namespace dorvo {

/// Checks the packages of an app version against the patch list.
class PkgCrcThread : public ThreadBase {
public:
    static void describe(ClassOf<PkgCrcThread>& it) { it.extends<ThreadBase>(); }

    Ref<RequestMessageQueue> completeCall;
    void run(const std::string& appVersion) { log::notBuiltYet("PkgCrcThread::run"); }
};

}  // namespace dorvo
