// What it costs to send an event to many listeners, beside calling as many plain function objects.
#include <benchmark/benchmark.h>

#include <functional>

#include "core/DorvoBehaviour.h"
#include "core/EventDispatcher.h"
#include "engine/object/ClassOf.h"

using namespace dorvo;

namespace {

int heard = 0;

class Listener : public DorvoBehaviour {
public:
    static void describe(ClassOf<Listener>& it) { it.extends<DorvoBehaviour>(); }
    void hear(DorvoEvent& event) { heard += event.index; }
};

void dispatch(benchmark::State& bench) {
    std::vector<Ref<Listener>> listeners;
    Ref<EventDispatcher> dispatcher = create<EventDispatcher>();
    for (int i = 0; i < bench.range(0); ++i) {
        listeners.push_back(SceneObject::make()->add<Listener>());
        dispatcher->addEventListener("onClickEvent", {listeners.back(), &Listener::hear});
    }
    Ref<DorvoEvent> event = create<DorvoEvent>("onClickEvent");
    for (auto _ : bench) benchmark::DoNotOptimize(dispatcher->dispatchEvent(event));
}

void callFunctions(benchmark::State& bench) {
    std::vector<std::function<void(DorvoEvent&)>> functions;
    for (int i = 0; i < bench.range(0); ++i)
        functions.push_back([&heard = heard](DorvoEvent& event) { heard += event.index; });
    Ref<DorvoEvent> event = create<DorvoEvent>("onClickEvent");
    for (auto _ : bench) {
        for (auto& function : functions) function(*event);
        benchmark::DoNotOptimize(heard);
    }
}

BENCHMARK(dispatch)->Arg(1)->Arg(10)->Arg(100);
BENCHMARK(callFunctions)->Arg(1)->Arg(10)->Arg(100);

}  // namespace

BENCHMARK_MAIN();
