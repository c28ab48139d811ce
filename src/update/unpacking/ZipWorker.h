#pragma once
#include "core/threads/ThreadBase.h"

namespace dorvo {

class ScriptLoan;

/// Base of the workers of `UnZipThread`: it runs once, and answers once unless it is killed.
class ZipWorker : public ThreadBase {
public:
    static void describe(ClassOf<ZipWorker>& it);

    void start(const Ref<RequestMessageQueue>& completeCall, const Ref<RequestMessageQueue>& errorCall);
    void killThread() override;

protected:
    /// On the main thread, before the work. None for a worker that compiles nothing.
    virtual Ref<ScriptLoan> borrowState() const;
    /// The work, and what is answered. It may end early, with anything, once the worker is asked to stop.
    virtual Value unpack(const Worker::Life& life, const ScriptLoan* loan) = 0;

private:
    void traceFailure(const std::exception& error);
};

}  // namespace dorvo
