// How long 100,000 log lines hold up the main thread, beside only putting them together.
#include <benchmark/benchmark.h>

#include <cstdio>
#include <ctime>
#include <filesystem>

#include "config/CacheFolder.h"
#include "config/PackConfig.h"
#include "core/DorvoDebug.h"
#include "core/WriteLog.h"
#include "engine/time/Clock.h"

using namespace dorvo;

namespace {

// Compares two ways to make 100,000 lines: `format` only builds each text in memory, while `log`
// hands the same values to DorvoDebug::Log with the writers running. Starting and stopping the
// writers stays outside the timed loop.
constexpr int lines = 100000;

void format(benchmark::State& bench) {
    for (auto _ : bench) {
        for (int i = 0; i < lines; ++i) {
            std::int64_t ticks = Clock::localTicks();
            // Turns ticks into whole seconds since 1970, which gmtime_r splits without applying a
            // time zone.
            std::time_t second = (ticks - Clock::ticksIn1970) / Clock::ticksPerSecond;
            std::tm time{};
            gmtime_r(&second, &time);
            char text[128];
            std::snprintf(text, sizeof text, "%02d:%02d:%02d:%04d>:%s / %d / ", time.tm_hour, time.tm_min, time.tm_sec,
                          static_cast<int>(ticks / 1000 % 10000), "hello", i);
            // Without this the compiler could drop the unused text and the work behind it.
            benchmark::DoNotOptimize(std::string(text));
        }
    }
}

void log(benchmark::State& bench) {
    // mkdtemp replaces the six X in this very string, so `folder` afterwards names the real
    // directory that remove_all deletes.
    std::string folder = (std::filesystem::temp_directory_path() / "dorvo-XXXXXX").string();
    CacheFolder::path = mkdtemp(folder.data());
    PackConfig::GetInstance();
    WriteLog::startWriters();
    for (auto _ : bench)
        for (int i = 0; i < lines; ++i) DorvoDebug::Log("hello", i);
    // The writers have to stop before their folder is removed.
    WriteLog::stopWriters();
    std::filesystem::remove_all(folder);
}

BENCHMARK(format)->Unit(benchmark::kMillisecond);
BENCHMARK(log)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
