// A frame of the sample game's chat of 2,000 messages while it is flung, scripts and drawing included, beside the same
// picture whose labels and images only move. "longest" is the dearest frame, in milliseconds of processor time.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "app/GameMain.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/script/ScriptFunction.h"
#include "engine/threads/Worker.h"
#include "engine/ui/controls/ScrollRect.h"
#include "host/Start.h"
#include "script/LuaScriptMgr.h"

using namespace dorvo;

namespace {

// The real game is started without a window, its widget gallery is opened through Lua, and
// World::frame is timed while the chat's history is shifted. run wraps a chunk in a function so
// that the chunk can use the GameMain instance under the name main. The program's main has to run
// frames until "widgets" and then "gallery" exist, because chat relies on an open gallery. Both
// variants use the same running game, one after the other.
void run(const std::string& chunk) {
    Value function = LuaScriptMgr::Instance->getLuaState()->run("return function(main) " + chunk + " end", "=bench");
    function.as<ScriptFunction>()->call({Value(GameMain::Instance())});
}

void chat(benchmark::State& bench, bool isFlung) {
    run("require('widgets.gallery').show('chat')");
    for (int frame = 0; frame < 100; ++frame) World::frame();  // the barrage has passed
    ScrollRect& view = *SceneObject::find("history")->get<ScrollRect>();
    view.setEnabled(isFlung);
    std::clock_t longest = 0;
    float step = -47;
    for (auto _ : bench) {
        view.shiftContent({0, step});
        // The plain run goes back and forth between two places, while the flung one keeps its
        // direction: 300 passes shift it by 14,100 in all.
        if (!isFlung) step = -step;
        // Taken after the shift, so "longest" covers the frame alone, whereas the benchmark's own
        // time includes the shift.
        const std::clock_t before = std::clock();
        World::frame();
        longest = std::max(longest, std::clock() - before);
    }
    bench.counters["longest"] = 1000.0 * static_cast<double>(longest) / CLOCKS_PER_SEC;
}

}  // namespace

// With the number of passes fixed, both variants pick their longest frame out of equally many.
BENCHMARK_CAPTURE(chat, plain, false)->Iterations(300)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(chat, flung, true)->Iterations(300)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

int main(int count, char** arguments) {
    benchmark::Initialize(&count, arguments);
    // mkdtemp writes the final name over the X's, so this must be a writable array and not a
    // pointer to a literal.
    char folder[] = "/tmp/dorvo-bench-XXXXXX";
    if (!mkdtemp(folder)) return 1;
    log::setPrinting(false);
    const std::string scripts = Options::read({}).content + "/game";
    start(Options::read(
        {"--headless", "--step", "0.0333", "--size", "640x1136", "--scripts", scripts, "--data", folder}));
    while (!SceneObject::find("widgets")) World::frame();
    run("require('widgets.gallery').open(SceneObject.Find('widgets').transform.parent, main)");
    while (!SceneObject::find("gallery")) World::frame();
    benchmark::RunSpecifiedBenchmarks();
    // The hooks and the workers may still use the data folder, so it is removed after them.
    World::callQuitHooks();
    Worker::joinAll(5);
    std::filesystem::remove_all(folder);
}
