#include "core/threads/ThreadBase.h"

#include "core/threads/ThreadManager.h"

namespace dorvo {

ThreadBase::ThreadBase() : logCall(ThreadManager::logQueue) {}

void ThreadBase::traceLine(const std::string& line) {
    if (logCall) logCall->push(Ref<Object>(this), line);
}

void ThreadBase::startThread(std::function<void(Worker::Life&)> body) {
    if (killed_) return;
    worker_.start([self = Ref<ThreadBase>(this), body = std::move(body)](Worker::Life& life) { body(life); });
}

void ThreadBase::killThread() {
    if (std::exchange(killed_, true)) return;
    worker_.stop();
}

void ThreadBase::describe(ClassOf<ThreadBase>& it) {
    it.extends<Object>();
    it.abstract();
}
DORVO_CLASS(ThreadBase);

}  // namespace dorvo
