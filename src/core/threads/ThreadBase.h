#pragma once
#include "core/threads/RequestMessageQueue.h"
#include "engine/threads/Worker.h"

namespace dorvo {

/// Base of the framework's workers. A worker never touches the game: it tells the main thread through queues.
class ThreadBase : public Object {
public:
    static void describe(ClassOf<ThreadBase>& it);
    ThreadBase();

    /// A line for the log, from any thread.
    template <class... A>
    void trace(const A&... arguments) {
        std::string line;
        ((line += toValue(arguments).toText() + " / "), ...);
        traceLine(line);
    }
    /// Asks it to stop, once. Its waits are cut short, and nobody waits for it here.
    virtual void killThread();
    bool isKilled() const { return killed_; }

protected:
    /// Runs a body in the background. The worker lives until it ends. Move the queue for its answer, and copy the paths
    /// and settings that it needs, into the body: an answer holds its worker, and scripts may write any static.
    void startThread(std::function<void(Worker::Life&)> body);

    Ref<RequestMessageQueue> logCall;  // the thread manager's, when there is one

private:
    void traceLine(const std::string& line);

    Worker worker_;
    bool killed_ = false;
};

}  // namespace dorvo
