// What the engine's frame costs: 10,000 components with an update hook beside a plain loop of virtual calls, and 10,000
// routines that wait.
#include <benchmark/benchmark.h>

#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

using namespace dorvo;

namespace {

// Times World::frame on an object that carries 10,000 counters, 10,000 waiting routines or
// nothing. The plain loop calls the same onUpdate through bare pointers, so its gap to the frame
// with components shows what the engine adds, and the empty frame shows what remains without any
// load.
constexpr int count = 10'000;

class Counter : public Component {
public:
    static void describe(ClassOf<Counter>& it) { it.extends<Component>(); }
    void onUpdate() override { ++updates; }
    std::int64_t updates = 0;
};

class Sleeper : public Component {
public:
    static void describe(ClassOf<Sleeper>& it) { it.extends<Component>(); }
};

// With the clock at 0.03 seconds a step, this wait would take over 33 billion frames, so the
// routines keep waiting for as long as they are measured.
Routine sleep() { co_await seconds(1e9); }

void plainVirtualCalls(benchmark::State& bench) {
    // `all` keeps the counters alive and has to outlast `list`, whose bare pointers spare the
    // timed loop the references.
    std::vector<Ref<Component>> all;
    for (int i = 0; i < count; ++i) all.push_back(create<Counter>());
    std::vector<Component*> list;
    for (const Ref<Component>& one : all) list.push_back(one.get());
    for (auto _ : bench)
        for (Component* one : list) one->onUpdate();
}

void frame(benchmark::State& bench, int components, int routines) {
    Clock::setStep(0.03);
    Ref<SceneObject> object = SceneObject::make("bench");
    for (int i = 0; i < components; ++i) object->add<Counter>();
    if (routines > 0) {
        Ref<Sleeper> sleeper = object->add<Sleeper>();
        for (int i = 0; i < routines; ++i) sleeper->start(sleep());
    }
    // One frame goes by untimed, so that first-time work on the new components and routines isn't
    // counted.
    World::frame();
    for (auto _ : bench) World::frame();
    object->destroyNow();
    World::frame();
}
void emptyFrame(benchmark::State& bench) { frame(bench, 0, 0); }
void frameWithComponents(benchmark::State& bench) { frame(bench, count, 0); }
void frameWithWaitingRoutines(benchmark::State& bench) { frame(bench, 0, count); }

}  // namespace

BENCHMARK(plainVirtualCalls)->Unit(benchmark::kMicrosecond);
BENCHMARK(emptyFrame)->Unit(benchmark::kMicrosecond);
BENCHMARK(frameWithComponents)->Unit(benchmark::kMicrosecond);
BENCHMARK(frameWithWaitingRoutines)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
