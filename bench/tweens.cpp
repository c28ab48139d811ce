// A frame with 5,000 tweens, beside one in which a plain loop works out and sets the same values.
#include <benchmark/benchmark.h>

#include <cmath>

#include "effects/tweens/DorvoTweenMove.h"
#include "effects/wrappers/DorvoAnimTweenMove.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

using namespace dorvo;

namespace {

constexpr float duration = 1e6f;  // none ends while it is measured
constexpr Vector3 end(100, 50, 0);

struct Crowd {
    Crowd() {
        log::setPrinting(false);
        Clock::setStep(1 / 30.0);
        for (int i = 0; i < 5000; ++i) objects.push_back(SceneObject::make());
    }
    ~Crowd() { World::clearScene(); }
    std::vector<Ref<SceneObject>> objects;
};

void plainLoop(benchmark::State& bench) {
    Crowd crowd;
    std::vector<float> parts(crowd.objects.size());
    for (auto _ : bench) {
        World::frame();
        for (std::size_t i = 0; i < parts.size(); ++i) {
            parts[i] += static_cast<float>(Clock::delta()) / duration;
            crowd.objects[i]->transform().setLocalPosition(end * std::sin(1.5708f * parts[i]));
        }
    }
}

template <class Move>
void tweens(benchmark::State& bench) {
    Crowd crowd;
    std::vector<Ref<Move>> moves;
    for (const Ref<SceneObject>& object : crowd.objects) {
        Move& move = *moves.emplace_back(create<Move>(object, duration));
        move.setToPos(end);
        if constexpr (std::is_same_v<Move, DorvoTweenMove>)
            move.methodType = 2;
        else
            move.easeType = Ease::outSine;
        move.play();
    }
    World::frame();
    for (auto _ : bench) World::frame();
    for (const Ref<Move>& move : moves) move->Dispose();
}

}  // namespace

BENCHMARK(plainLoop)->Unit(benchmark::kMicrosecond);
BENCHMARK(tweens<DorvoTweenMove>)->Unit(benchmark::kMicrosecond);
BENCHMARK(tweens<DorvoAnimTweenMove>)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
