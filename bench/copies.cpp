// What it costs to read a template, to copy it, and to make the same objects by hand.
#include <benchmark/benchmark.h>

#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Screen.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace {

/// A list cell: twelve objects with pictures and texts.
std::string cell() {
    // The comma goes ahead of every part but the first, which keeps the list valid JSON. Even
    // numbers become images and odd ones texts, so 6 images and 5 texts hang under the cell
    // itself.
    std::string children;
    for (int i = 0; i < 11; ++i)
        children +=
            std::string(i ? "," : "") + R"({"name": "part)" + std::to_string(i) +
            R"(", "RectTransform": {"sizeDelta": [50, 20], "anchoredPosition": [3, 4]}, )" +
            (i % 2 ? R"("Text": {"text": "some words", "fontSize": 20}})" : R"("Image": {"color": [1, 0, 0, 1]}})");
    return R"({"name": "cell", "RectTransform": {"sizeDelta": [200, 60]}, "Image": {}, "children": [)" + children +
           "]}";
}

// Takes the caller's own reference in order to clear it. That has to happen before the frame, or
// the reference would still keep the object alive while the frame runs.
void finish(Ref<SceneObject>& object) {
    object->destroyNow();
    object = nullptr;
    World::frame();
}

void copyTemplate(benchmark::State& state) {
    // The template names its components by class, so the classes must be known before it is
    // loaded.
    registerEngineClasses();
    Ref<AssetPackage> package = AssetPackage::open(AssetPackage::pack({{"cell.template", cell()}}));
    Ref<SceneObject> original = package->load<SceneObject>("cell");
    for (auto _ : state) {
        Ref<SceneObject> copy = original->copy();
        // The copy is ended outside the timing. finish also leaves the reference null, so its
        // destructor has nothing to let go once the timing has resumed.
        state.PauseTiming();
        finish(copy);
        state.ResumeTiming();
    }
}
BENCHMARK(copyTemplate);

void makeByHand(benchmark::State& state) {
    for (auto _ : state) {
        Ref<SceneObject> root = SceneObject::makeRect("cell");
        root->add<Image>();
        for (int i = 0; i < 11; ++i) {
            Ref<SceneObject> part = SceneObject::makeRect("part", Ref<Transform>(&root->transform()));
            part->rectTransform()->setSizeDelta({50, 20});
            // The same alternation as in cell(): part 0 is an image, part 1 a text, and so on.
            if (i % 2)
                part->add<Text>()->setText("some words");
            else
                part->add<Image>()->setColor({1, 0, 0, 1});
        }
        state.PauseTiming();
        finish(root);
        state.ResumeTiming();
    }
}
BENCHMARK(makeByHand);

void readTemplate(benchmark::State& state) {
    registerEngineClasses();
    Ref<AssetPackage> package = AssetPackage::open(AssetPackage::pack({{"cell.template", cell()}}));
    for (auto _ : state) {
        Ref<SceneObject> original = package->load<SceneObject>("cell");
        state.PauseTiming();
        // The source has to give up its hold on the object, so that the next pass reads the
        // template again instead of being handed the one already loaded.
        AssetSource::release(original);
        finish(original);
        state.ResumeTiming();
    }
}
BENCHMARK(readTemplate);

}  // namespace
}  // namespace dorvo

BENCHMARK_MAIN();
