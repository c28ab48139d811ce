// What the loaders and the registry add to the engine's own work: a template from a package to the screen, and 1,000
// small packages that are asked for in one frame.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/TextAsset.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "host/Start.h"
#include "resources/DorvoGameCache.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResManager.h"
#include "ui/DorvoUIRoot.h"

using namespace dorvo;

// Writes small packages into a folder of its own, starts the game without a screen and times how
// long loading takes. A template and 1,000 texts go through the loaders and the registry; the same
// texts are then loaded with the engine's requests alone. Each round polls its requests and runs a
// frame between polls, then releases everything, so that the next round starts from nothing again.
// The process number in the folder's name keeps simultaneous runs apart.
static const std::string folder = std::filesystem::temp_directory_path() / ("resources" + std::to_string(getpid()));
constexpr int packages = 1000;

static std::string pathOf(int number) { return folder + "/" + std::to_string(number) + ".resbundle"; }

static Ref<ResTempData> request(const std::string& url, std::int32_t type) {
    Ref<ResTempData> made = create<ResTempData>();
    made->url = url;
    made->type = type;
    made->scene = "ui";
    return made;
}

// Empties the registry with the timer stopped. It finds the resources by the scene "ui", which
// `request` writes into each order, and keeps updating until none is left.
static void releaseAll(benchmark::State& bench) {
    bench.PauseTiming();
    ResManager::removeByScene("ui");
    while (!ResManager::resAssets.empty()) ResManager::resUpdate();
    World::frame();
    bench.ResumeTiming();
}

static void templateToScreen(benchmark::State& bench) {
    for (auto _ : bench) {
        // main packs the file as card.template, while the order asks for `card` without the
        // ending.
        Ref<ResTempData> card = request(folder + "/card.resbundle", EngObjectEnum::Sceneobject_t);
        card->assetId = "card";
        card->parent = &DorvoCore::uiRoot->transform();
        Ref<DorvoAssetLoader> loader = DorvoGameCache::createFromRes(card);
        // openLoad is asked once before the first frame, so `frames` would stay 0 if the load were
        // done at once. A result of 0 ends the waiting but doesn't prove success, so `data` is
        // checked as well.
        int frames = 0;
        for (; loader->openLoad() != 0; ++frames) World::frame();
        if (!loader->data) return bench.SkipWithError("the template didn't load");
        as<SceneObject>(loader->data)->destroy();
        // Overwritten in each round: the report shows the frames of the last one.
        bench.counters["frames"] = frames;
        releaseAll(bench);
    }
}
BENCHMARK(templateToScreen)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

static void packagesThroughLoaders(benchmark::State& bench) {
    for (auto _ : bench) {
        // All 1,000 orders are placed before the first frame runs, so they compete with one
        // another.
        std::vector<Ref<DorvoLoader>> loaders;
        for (int i = 0; i < packages; ++i)
            loaders.emplace_back(create<DorvoLoader>())->load(request(pathOf(i), EngObjectEnum::TextAsset_t));
        while (std::ranges::any_of(loaders, [](auto& loader) { return loader->openLoad() != 0; })) World::frame();
        // Checks only the last package as a sample. Its text is "999", so an empty one means that
        // loading failed.
        if (loaders.back()->getText().empty()) return bench.SkipWithError("a package didn't load");
        releaseAll(bench);
    }
}
BENCHMARK(packagesThroughLoaders)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

static void packagesByTheEngineAlone(benchmark::State& bench) {
    auto isDone = [](const auto& operation) { return operation->isDone(); };
    for (auto _ : bench) {
        // Works in two stages: no text is asked for until every package is open, so the slowest
        // package holds up the second stage.
        std::vector<Ref<PackageRequest>> opening;
        for (int i = 0; i < packages; ++i) opening.push_back(AssetPackage::openLater(pathOf(i)));
        while (!std::ranges::all_of(opening, isDone)) World::frame();
        std::vector<Ref<AssetRequest>> texts;
        for (auto& open : opening) texts.push_back(open->package()->loadLater("a.txt", classOf<TextAsset>()));
        while (!std::ranges::all_of(texts, isDone)) World::frame();
        // Lets go of the opening requests before the cleanup. This still counts as measured time,
        // because the timer stops only in releaseAll.
        opening.clear();
        releaseAll(bench);
    }
}
BENCHMARK(packagesByTheEngineAlone)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

int main(int argc, char** argv) {
    log::setPrinting(false);
    // The smallest script that has a Start function; it must be on the disk before `start` is
    // pointed at the folder.
    Files::write(folder + "/GameMain.lua", "GameMain = {Start = function() end}");
    // Each package holds its own number as text, so none is empty.
    for (int i = 0; i < packages; ++i) Files::write(pathOf(i), AssetPackage::pack({{"a.txt", std::to_string(i)}}));
    // Scripts and data share the folder, so a single removal at the end clears both.
    start(Options::read({"--headless", "--step", "0.0333", "--scripts", folder, "--data", folder}));
    const std::string card = Files::readText(Folders::packagedAssets() + "/resources/dressup/card.template");
    Files::write(folder + "/card.resbundle", AssetPackage::pack({{"card.template", card}}));
    while (!DorvoEngConfig::scriptsStarted) World::frame();
    ResManager::laterDisposeResBool = false;

    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    // The hooks run and the workers are joined before the folder is deleted, since threads may
    // still be using its files.
    World::callQuitHooks();
    Worker::joinAll(5);
    Files::remove(folder);
}
