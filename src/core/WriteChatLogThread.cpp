/*
 * Collects chat histories by path and writes them zipped from a worker thread. pushLog only fills
 * a map, which writeAll empties in passes.
 */
#include "core/WriteChatLogThread.h"

#include "engine/data/Compression.h"
#include "engine/files/Files.h"

namespace dorvo {

void WriteChatLogThread::run() {
    // The worker shares pending_ and holds a reference to this object, so both outlive its last
    // pass.
    startThread([self = Ref<WriteChatLogThread>(this), pending = pending_](Worker::Life& life) {
        do writeAll(*pending, *self);
        while (life.sleep(0.01));
    });
}

void WriteChatLogThread::pushLog(const std::string& path, const std::string& content) {
    std::lock_guard guard(pending_->lock);
    pending_->writes[path] = content;
}

void WriteChatLogThread::writeAll(Pending& pending, WriteChatLogThread& reporter) {
    // Held for the whole pass, so an older content can't be written over a newer one. The other
    // lock covers only the swap, and pushLog needn't wait for the disk.
    std::lock_guard pass(pending.writing);
    std::map<std::string, std::string> writes;
    {
        std::lock_guard guard(pending.lock);
        writes.swap(pending.writes);
    }
    for (auto& [path, content] : writes) {
        try {
            Files::write(path, compression::gzip(content));
        } catch (const std::exception& error) {
            reporter.trace(error.what());
        }
    }
}

void WriteChatLogThread::killThread() {
    // Waits for a pass under way, then writes the rest.
    if (!isKilled()) writeAll(*pending_, *this);
    ThreadBase::killThread();
}

void WriteChatLogThread::describe(ClassOf<WriteChatLogThread>& it) { it.extends<ThreadBase>(); }
DORVO_CLASS(WriteChatLogThread);

}  // namespace dorvo
