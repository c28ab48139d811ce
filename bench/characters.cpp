// What a frame costs with 40 dressed characters that walk and throw shadows, and where it goes. Each step adds to the
// one before; the first draws the same triangles plainly.
#include <benchmark/benchmark.h>

#include "../tests/support/GirlStage.h"
#include "config/DorvoCore.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/time/Clock.h"
#include "script/FrameworkClasses.h"

namespace dorvo {
namespace {

// Crowd builds 40 walking girls in front of one camera, and its run method times World::frame with
// optional extra work ahead of it. The benchmarks separate the stages by what they leave out: a
// culling mask of 0 keeps the camera from drawing, an explicit call to parts adds the skinning,
// and Drawn leaves the camera as it is and varies level, edges and shadows. Each Crowd clears the
// scene when it ends, so the next starts empty. main has to set the folders and register the
// classes before the first benchmark runs.
struct Crowd {
    Crowd(int level, bool edges, bool shadows) {
        DorvoCore::renderLevel = level;
        for (int i = 0; i < 40; ++i) {
            // Five to a row, from x -2 to 2, with rows 4 apart in depth: girl 7 stands at (0, 0,
            // 4). The last argument cycles through 0 to 3.
            testing::Girl& girl = girls.emplace_back(Vector3(i % 5 - 2, 0, i / 5 * 4.0f), i % 4);
            girl.look->bEdge = edges;
            girl.body->get<Animator>()->play("walk");
            girl.model->get<ModelInfoEditor>()->setEnableRoleShadow(shadows);
        }
        // One frame passes here, so what only a first frame has to do stays out of the timed loop.
        World::frame();
    }
    ~Crowd() { World::clearScene(); }

    void run(benchmark::State& state, const std::function<void()>& besides = [] {}) {
        // The extra work runs inside the timing, ahead of the frame that is to see its effect.
        for (auto _ : state) besides(), World::frame();
        // Added up after the loop, so it is the number for the whole crowd and not a sum over the
        // frames.
        for (const testing::Girl& girl : girls) state.counters["triangles"] += girl.manifest->TriangleCount;
    }

    Ref<Camera> camera = testing::stageCamera({0, 0.8f, 14}, 9.6f);
    std::vector<testing::Girl> girls;
};

/// No bones and no light. The camera moves, or nothing would be drawn again.
void SameTrianglesPlainly(benchmark::State& state) {
    Crowd crowd(3, false, false);
    std::vector<Shader::Pass> solid{{{}, Shader::Blend::opaque, true, true, Shader::Cull::back}};
    Ref<Material> plain = create<Material>(create<Shader>("solid", solid, 2000));
    for (const testing::Girl& girl : crowd.girls) {
        Ref<MeshRenderer> statue = girl.holder->add<MeshRenderer>();
        statue->setMesh(create<Mesh>());
        statue->mesh()->setGeometry(girl.manifest->MeshRenderer()->sharedMesh->geometry());
        statue->setSharedMaterial(plain);
        // The statue is a component of the holder, so only the girl's own model is switched off
        // here.
        girl.model->setActive(false);
    }
    // The size alternates between 4.81 and 4.8, enough to count as a change while the picture
    // stays practically the same.
    crowd.run(state, [&, step = 0]() mutable { crowd.camera->orthographicSize = 4.8f + ++step % 2 * 0.01f; });
}

void OnlyAnimated(benchmark::State& state) {
    Crowd crowd(3, false, false);
    crowd.camera->cullingMask = 0;
    crowd.run(state);
}

void AnimatedAndSkinned(benchmark::State& state) {
    Crowd crowd(3, false, false);
    crowd.camera->cullingMask = 0;
    crowd.run(state, [&] {
        // With nothing drawn, nobody else asks for the skinned parts, so they are requested by
        // hand and the result is dropped.
        for (const testing::Girl& girl : crowd.girls) girl.manifest->MeshRenderer()->parts(*crowd.camera);
    });
}

// The temporary Crowd lives until the whole expression is done, so the scene is cleared only after
// run has returned.
void Drawn(benchmark::State& state) { Crowd(int(state.range(0)), state.range(1), state.range(2)).run(state); }

void ChangingClothes(benchmark::State& state) {
    testing::Girl girl;
    // Freeing is part of the timing, so what the last change of clothes left behind cannot pile up
    // over the passes.
    for (auto _ : state) girl.dress(SkinnedMeshCombineMode::SingleRenderer), Object::freeUnreferenced();
    World::clearScene();
}

BENCHMARK(SameTrianglesPlainly)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(OnlyAnimated)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(AnimatedAndSkinned)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Drawn)
    ->ArgNames({"level", "edges", "shadows"})
    ->Args({1, 0, 0})
    ->Args({3, 0, 0})
    ->Args({3, 0, 1})
    ->Args({3, 1, 1})
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(ChangingClothes)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace dorvo

int main(int count, char** arguments) {
    using namespace dorvo;
    Folders::set({".", ".", Files::above(Files::above(__FILE__)) + "/content", "."});
    registerEngineClasses();
    registerFrameworkClasses();
    // A fixed step moves the animation on by the same amount in each frame, however fast the
    // machine runs the loop.
    Clock::setStep(1 / 30.0);
    Screen::setSize(640, 1136);
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
    World::end();
}
