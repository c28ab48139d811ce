#pragma once
#include "core/threads/ThreadBase.h"

namespace dorvo {

/// Reads every script below a folder in the background. `completeCall` gets a dictionary of their sources by module
/// name, the worker as its sender.
class ReadAllCacheLuaFile : public ThreadBase {
public:
    static void describe(ClassOf<ReadAllCacheLuaFile>& it);

    /// Once in a run.
    void run(const std::string& cache);

    Ref<RequestMessageQueue> completeCall;  // `run` takes it along

private:
    static inline bool started_ = false;
};

}  // namespace dorvo
