#pragma once
#include <memory>
#include <string>

#include "engine/threads/Worker.h"

namespace dorvo {

/// Writes the lines of one log file in the background, a few milliseconds after they were pushed.
class WriteLogThread {
public:
    /// What to do with lines that come before the first start.
    enum class Early { keep, drop };
    WriteLogThread(const std::string& fileName, Early early);

    /// Starts, also after it was ended. The file lies in what is the cache folder now.
    void run();
    bool isRunning() const { return worker_.isRunning(); }
    /// From any thread. Lines that come after its end are dropped.
    void pushLog(std::string line);
    /// Writes what is pending, then ends.
    void killThread();
    /// Begins the file anew with one empty line, once in a run. The first line does it too, so that none is lost.
    /// A disk that refuses it is no error: the next line tries again.
    void reset();

private:
    struct File;
    std::shared_ptr<File> file_;  // a worker that is left behind keeps it
    Worker worker_;
};

}  // namespace dorvo
