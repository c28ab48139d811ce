#pragma once
#include "core/threads/ThreadBase.h"
#include "update/unpacking/ScriptLoan.h"

namespace dorvo {

/// The last word of a worker. That of a killed one is never heard, even when it was on its way already.
class WorkerAnswer : public RequestMessage {
public:
    static void describe(ClassOf<WorkerAnswer>& it);
    using RequestMessage::RequestMessage;

    /// From the worker; the queue may be none. A script state that it has borrowed is back before the handler runs.
    static void post(const Ref<RequestMessageQueue>& queue, ThreadBase& worker, const Worker::Life& life,
                     const Value& data, const Ref<ScriptLoan>& loan = nullptr);
    void Execute(RequestMessageQueue& queue) override;

private:
    std::shared_ptr<ScriptLoan::Claim> claim_;
};

}  // namespace dorvo
