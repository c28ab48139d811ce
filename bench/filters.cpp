// What each image effect costs on a screen of 640 by 1136. `Copy` is the yardstick: the same image drawn plainly into
// the same target. Passes are painted on several threads: the processor time is that of all of them.
#include <benchmark/benchmark.h>

#include "effects/filters/Antialiasing.h"
#include "effects/filters/DorvoPostProcessComp.h"
#include "effects/filters/PostProcessingEffect.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Folders.h"
#include "host/Options.h"

namespace dorvo {
namespace {

using Tolvane::PostProcessingEffect;

/// A camera that has drawn once, and a target for what becomes of its image.
struct Shot {
    Ref<Camera> camera = SceneObject::make("camera")->add<Camera>();
    Ref<PostProcessingEffect> effect = camera->sceneObject().add<PostProcessingEffect>();
    Ref<RenderTexture> image, target;

    Shot() {
        Screen::draw();
        image = camera->depthTexture();
        target = create<RenderTexture>(image->width(), image->height(), 0, image->format());
    }
    ~Shot() { camera->sceneObject().destroyNow(); }
};

void Copy(benchmark::State& state) {
    Shot shot;
    for (auto _ : state) Drawing::copy(shot.image, shot.target);
}

void Filters(benchmark::State& state, bool bloom, bool grading, bool dof) {
    Shot shot;
    shot.effect->EnableFastBloom(bloom);
    shot.effect->EnableColorGrading(grading);
    shot.effect->EnableDof(dof);
    for (auto _ : state) shot.effect->onRenderImage(shot.image, shot.target);
}

template <class Effect>
void Alone(benchmark::State& state) {
    Shot shot;
    Ref<Effect> effect = shot.camera->sceneObject().add<Effect>();
    for (auto _ : state) effect->onRenderImage(shot.image, shot.target);
}

void timed(benchmark::internal::Benchmark* one) { one->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime(); }

BENCHMARK(Copy)->Apply(timed);
BENCHMARK_CAPTURE(Filters, bloom, true, false, false)->Apply(timed);
BENCHMARK_CAPTURE(Filters, grading, false, true, false)->Apply(timed);
BENCHMARK_CAPTURE(Filters, depthOfField, false, false, true)->Apply(timed);
BENCHMARK_CAPTURE(Filters, all, true, true, true)->Apply(timed);
BENCHMARK(Alone<DorvoPostProcessComp>)->Apply(timed);
BENCHMARK(Alone<Antialiasing>)->Apply(timed);

}  // namespace
}  // namespace dorvo

int main(int argc, char** argv) {
    dorvo::Folders::set({.packagedAssets = dorvo::Options::read({}).content});
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
