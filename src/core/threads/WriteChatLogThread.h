#pragma once
#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <set>

#include "core/threads/ThreadBase.h"

namespace dorvo {

/// Writes chat histories as gzip files. Only the latest content of each path counts. One that the disk refuses is
/// kept, logged once, and tried again: with the next history, every few seconds, at pause and at the end.
class WriteChatLogThread : public ThreadBase {
public:
    static void describe(ClassOf<WriteChatLogThread>& it);

    void run();
    void pushLog(const std::string& path, const std::string& content);
    /// The latest content of a path, while its file doesn't hold it.
    std::optional<std::string> unwritten(const std::string& path) const;
    /// Writes what is pending, on this thread.
    void runNow() { writeAll(*pending_, *this); }
    /// Writes what is pending, then ends.
    void killThread() override;

private:
    struct Pending {
        std::mutex lock;  // of the map
        std::map<std::string, std::shared_ptr<const std::string>> writes;
        std::atomic<bool> hasNew = false;

        std::mutex writing;             // passes don't overlap
        std::set<std::string> refused;  // the paths that the log has been told of
    };
    static void writeAll(Pending& pending, WriteChatLogThread& reporter);

    std::shared_ptr<Pending> pending_ = std::make_shared<Pending>();
};

}  // namespace dorvo
