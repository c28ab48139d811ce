/*
 * Runs `unpack` on a thread and posts either its value or the error's text, then has `UnZipThread`
 * drop the worker. The script state is borrowed before the thread starts, and goes along with the
 * answer.
 */
#include "update/unpacking/ZipWorker.h"

#include "update/WorkerAnswer.h"
#include "update/unpacking/UnZipThread.h"

namespace dorvo {

void ZipWorker::start(const Ref<RequestMessageQueue>& completeCall, const Ref<RequestMessageQueue>& errorCall) {
    // Captured by the thread's function, so the worker lives until its work is done.
    const Ref<ZipWorker> self(this);
    try {
        startThread([self, loan = borrowState(), completeCall, errorCall](Worker::Life& life) {
            try {
                WorkerAnswer::post(completeCall, *self, life, self->unpack(life, loan.get()), loan);
            } catch (const std::exception& error) {
                self->traceFailure(error);
                WorkerAnswer::post(errorCall, *self, life, error.what(), loan);
            }
            UnZipThread::removeDownThread(*self);
        });
    } catch (const std::exception& error) {  // no state to borrow, or no thread to be had
        traceFailure(error);
        // There is no `life` on this path, so the error is pushed straight to the queue, if there
        // is one.
        if (errorCall) errorCall->push(self, error.what());
        UnZipThread::removeDownThread(*this);
    }
}

void ZipWorker::killThread() {
    ThreadBase::killThread();
    UnZipThread::removeDownThread(*this);
}

Ref<ScriptLoan> ZipWorker::borrowState() const { return nullptr; }

void ZipWorker::traceFailure(const std::exception& error) {
    trace(error.what());
    trace("unzip error 2");
}

void ZipWorker::describe(ClassOf<ZipWorker>& it) { it.extends<ThreadBase>(); }
DORVO_CLASS(ZipWorker);

}  // namespace dorvo
