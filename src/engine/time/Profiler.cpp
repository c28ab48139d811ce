/*
 * Records how long the named steps of each frame take and writes them as a JSON array of trace
 * events. `step` notes a beginning, `endFrame` turns the notes into events, and `stopLog` writes
 * the file; until then all of it is held in memory. It also reads how much memory the process has.
 */
#include "engine/time/Profiler.h"

#include <unistd.h>

#include <chrono>
#include <fstream>
#include <optional>
#include <utility>
#include <vector>

#include "engine/files/Files.h"
#include "engine/object/Text.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

using Watch = std::chrono::steady_clock;

struct Log {
    struct Step {
        const char* name;
        std::int64_t began;
    };

    std::string path, events;
    Watch::time_point began = Watch::now();
    // The frame under way is left out, since its earlier steps weren't seen.
    std::int64_t firstFrame = Clock::frame() + 1;
    std::vector<Step> steps;  // of this frame

    std::int64_t microseconds() const { return (Watch::now() - began) / std::chrono::microseconds(1); }
    void add(const std::string& name, std::int64_t from, std::int64_t to) {
        events += std::string(events.empty() ? "" : ",") + "\n" + R"({"name":")" + name +
                  R"(","ph":"X","pid":1,"tid":1,)" + R"("ts":)" + text::of(from) + R"(,"dur":)" + text::of(to - from) +
                  "}";
    }
};
std::optional<Log> current;

}  // namespace

void Profiler::startLog(const std::string& path) {
    // A log that is still running is written to its own path first.
    stopLog();
    current.emplace().path = path;
}

void Profiler::stopLog() {
    if (std::optional<Log> log = std::exchange(current, std::nullopt))
        Files::write(log->path, "[" + log->events + "\n]\n");
}

bool Profiler::isLogging() { return current.has_value(); }

std::int64_t Profiler::allocatedBytes() {
    std::int64_t pages = 0, resident = 0;
    // The second field counts resident pages, so this is memory in RAM: 5000 pages of 4096 bytes
    // give 20480000. If the file can't be read, the result is 0.
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * sysconf(_SC_PAGESIZE);
}

// Only the pointer is kept, so the name must live until `endFrame`.
void Profiler::step(const char* name) {
    if (current && Clock::frame() >= current->firstFrame) current->steps.push_back({name, current->microseconds()});
}

void Profiler::endFrame() {
    if (!current || current->steps.empty()) return;
    std::int64_t end = current->microseconds();
    std::vector<Log::Step> steps = std::exchange(current->steps, {});
    current->add("frame " + text::of(Clock::frame()), steps.front().began, end);
    // A step lasts until the next begins, the last one until the frame's end. Beginnings at 100
    // and 400 with an end at 900 give 300 and 500, within a frame of 800.
    for (std::size_t i = 0; i < steps.size(); ++i)
        current->add(steps[i].name, steps[i].began, i + 1 < steps.size() ? steps[i + 1].began : end);
}

}  // namespace dorvo
