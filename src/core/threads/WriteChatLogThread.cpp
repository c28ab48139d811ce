#include "core/threads/WriteChatLogThread.h"

#include "engine/data/Compression.h"
#include "engine/files/Files.h"

namespace dorvo {

void WriteChatLogThread::run() {
    startThread([self = Ref<WriteChatLogThread>(this), pending = pending_](Worker::Life& life) {
        constexpr int napsBetweenAttempts = 500;
        for (int naps = 0; life.sleep(0.01);) {
            if (!pending->hasNew && ++naps < napsBetweenAttempts) continue;
            writeAll(*pending, *self);
            naps = 0;
        }
    });
}

void WriteChatLogThread::pushLog(const std::string& path, const std::string& content) {
    std::lock_guard guard(pending_->lock);
    pending_->writes[path] = std::make_shared<const std::string>(content);
    pending_->hasNew = true;
}

std::optional<std::string> WriteChatLogThread::unwritten(const std::string& path) const {
    std::lock_guard guard(pending_->lock);
    auto found = pending_->writes.find(path);
    return found == pending_->writes.end() ? std::nullopt : std::optional(*found->second);
}

void WriteChatLogThread::writeAll(Pending& pending, WriteChatLogThread& reporter) {
    std::lock_guard pass(pending.writing);
    decltype(pending.writes) writes;
    {
        std::lock_guard guard(pending.lock);
        writes = pending.writes;
        pending.hasNew = false;
    }
    for (auto& [path, content] : writes) {
        try {
            Files::write(path, compression::gzip(*content));
            pending.refused.erase(path);
            std::lock_guard guard(pending.lock);
            if (pending.writes[path] == content) pending.writes.erase(path);  // else a later one has come meanwhile
        } catch (const std::exception& error) {
            if (pending.refused.insert(path).second) reporter.trace(error.what());
        }
    }
}

void WriteChatLogThread::killThread() {
    if (!isKilled()) runNow();
    ThreadBase::killThread();
}

void WriteChatLogThread::describe(ClassOf<WriteChatLogThread>& it) { it.extends<ThreadBase>(); }
DORVO_CLASS(WriteChatLogThread);

}  // namespace dorvo
