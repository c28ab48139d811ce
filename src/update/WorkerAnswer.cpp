#include "update/WorkerAnswer.h"

namespace dorvo {

void WorkerAnswer::post(const Ref<RequestMessageQueue>& queue, ThreadBase& worker, const Worker::Life& life,
                        const Value& data, const Ref<ScriptLoan>& loan) {
    if (!queue || life.isStopping()) return;
    const Ref<WorkerAnswer> answer = create<WorkerAnswer>(Ref<Object>(&worker), data);
    if (loan) answer->claim_ = loan->claim;
    queue->push(answer);
}

void WorkerAnswer::Execute(RequestMessageQueue& queue) {
    if (claim_) claim_->end();
    if (!as<ThreadBase>(target)->isKilled()) RequestMessage::Execute(queue);
}

void WorkerAnswer::describe(ClassOf<WorkerAnswer>& it) { it.extends<RequestMessage>(); }
DORVO_CLASS(WorkerAnswer);

}  // namespace dorvo
