#pragma once
#include <map>
#include <mutex>

#include "core/ThreadBase.h"

namespace dorvo {

/// Writes chat histories as gzip files. Only the latest content of each path counts.
class WriteChatLogThread : public ThreadBase {
public:
    static void describe(ClassOf<WriteChatLogThread>& it);

    void run();
    void pushLog(const std::string& path, const std::string& content);
    /// Writes what is pending, then ends.
    void killThread() override;

private:
    struct Pending {
        std::mutex lock;     // of the map
        std::mutex writing;  // passes don't overlap
        std::map<std::string, std::string> writes;
    };
    static void writeAll(Pending& pending, WriteChatLogThread& reporter);

    std::shared_ptr<Pending> pending_ = std::make_shared<Pending>();
};

}  // namespace dorvo
