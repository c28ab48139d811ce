// What a widget costs beside a plain engine object: 300 of each are made, shown, hooked up and ended; and a frame in
// which they only stand there.
#include <benchmark/benchmark.h>

#include "config/DorvoCore.h"
#include "core/DorvoBehaviourCache.h"
#include "core/DorvoEventEnum.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoComponent.h"

using namespace dorvo;

namespace {

// showScreen puts 300 objects of one kind under a common parent and runs a first frame, and frame
// drives the widgets' queue, the world and the behaviour cache in a fixed order. life times the
// whole way from making to ending, while idleFrame makes its screen ahead of the loop and times
// the frames alone.
constexpr int count = 300;
enum class Kind { plain, widget, clickable };

void frame() {
    DorvoCompRenderQueue::Update();
    World::frame();
    DorvoBehaviourCache::Update();
}

Ref<SceneObject> showScreen(Kind kind) {
    Clock::setStep(0.03);
    // The queue and the cache are set by the same count as the objects, so that their settings fit
    // a whole screen at once.
    DorvoCompRenderQueue::setUpdateTotal(count, -1, count);
    DorvoCore::_clearMemSpeed = count;
    Ref<SceneObject> screen = SceneObject::makeRect("screen");
    for (int i = 0; i < count; ++i) {
        Ref<SceneObject> object = SceneObject::makeRect("one", screen->rectTransform());
        // Components are added while the object is inactive. A plain one is then switched on
        // directly, a widget through its own show.
        object->setActive(false);
        object->add<Image>();
        if (kind == Kind::plain) {
            object->setActive(true);
            continue;
        }
        Ref<DorvoComponent> widget = object->add<DorvoComponent>();
        widget->show();
        // The listener does nothing, so only the cost of having one is added.
        if (kind == Kind::clickable) widget->addEventListener(DorvoEventEnum::onClickEvent, [](DorvoEvent&) {});
    }
    frame();
    return screen;
}

void life(benchmark::State& bench, Kind kind) {
    for (auto _ : bench) {
        showScreen(kind)->destroy();
        // The frame after destroy is timed too. A pass therefore holds two frames, one in
        // showScreen and this one.
        frame();
    }
    bench.SetItemsProcessed(bench.iterations() * count);
}

void idleFrame(benchmark::State& bench, Kind kind) {
    Ref<SceneObject> screen = showScreen(kind);
    for (auto _ : bench) frame();
    screen->destroy();
    frame();
}

}  // namespace

BENCHMARK_CAPTURE(life, plain, Kind::plain)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(life, widget, Kind::widget)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(life, clickable, Kind::clickable)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(idleFrame, plain, Kind::plain)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(idleFrame, clickable, Kind::clickable)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
