// What 10,000 running intervals cost a frame in which none is due, beside a frame without them.
#include <benchmark/benchmark.h>

#include "core/TimeManager.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

using namespace dorvo;

static void frameWithIntervals(benchmark::State& bench) {
    log::setPrinting(false);
    Clock::setStep(0.001);
    TimeManager& timers = *TimeManager::Instance();
    std::vector<std::int32_t> ids;
    for (int i = 0; i < bench.range(0); ++i) ids.push_back(timers.setInterval([](const Arguments&) {}, 1e6f, "bench"));
    for (int i = 0; i < 3; ++i) World::frame();
    for (auto _ : bench) World::frame();
    for (std::int32_t id : ids) timers.clearInterval(id);
}
BENCHMARK(frameWithIntervals)->Arg(0)->Arg(10000)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
