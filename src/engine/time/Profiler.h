#pragma once
#include <cstdint>
#include <string>

namespace dorvo {

/// Where the time of a frame goes, and how much memory the program has. Main thread only.
///
/// Its log is a list of trace events in JSON, which common trace viewers open: each frame is a bar, with its steps
/// below it. The times are real ones, however the clock runs.
class Profiler {
public:
    Profiler() = delete;

    /// From the next frame on. A log that is under way is written first.
    static void startLog(const std::string& path);
    /// Writes the file, with the frames that are complete.
    static void stopLog();
    static bool isLogging();

    /// What the process holds of the machine's memory: its resident size, as the system's tools show it.
    static std::int64_t allocatedBytes();

    // For the frame. A step lasts up to the next one.
    static void step(const char* name);
    static void endFrame();
};

}  // namespace dorvo
