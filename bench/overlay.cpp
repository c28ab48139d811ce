// What the developers' overlay adds to a frame of the sample game: without it, as its button, and with its window open.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "diagnostics/ProfilerPanel.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "host/Start.h"

namespace dorvo {
namespace {

void Frame(benchmark::State& state, bool shown, bool open) {
    ProfilerPanel::profile->setEnabled(shown);
    ProfilerPanel::profile->showPanel = open;
    for (int i = 0; i < 120; ++i) World::frame();  // until nothing fades any more
    for (auto _ : state) World::frame();
}

void timed(benchmark::internal::Benchmark* one) { one->Unit(benchmark::kMicrosecond)->MeasureProcessCPUTime(); }

BENCHMARK_CAPTURE(Frame, without, false, false)->Apply(timed);
BENCHMARK_CAPTURE(Frame, button, true, false)->Apply(timed);
BENCHMARK_CAPTURE(Frame, window, true, true)->Apply(timed);

}  // namespace
}  // namespace dorvo

int main(int argc, char** argv) {
    using namespace dorvo;
    log::setPrinting(false);
    std::string data = std::filesystem::temp_directory_path() / "dorvo_bench_overlay";
    std::string scripts = Options::read({}).content + "/game";
    start(Options::read({"--headless", "--step", "0.0333", "--scripts", scripts, "--data", data}));
    while (!SceneObject::find("dressingRoom(Clone)")) World::frame();

    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    World::callQuitHooks();
    Worker::joinAll(5);
    World::end();
    std::filesystem::remove_all(data);
}
