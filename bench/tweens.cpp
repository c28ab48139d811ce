// A frame with 5,000 tweens, beside one in which a plain loop works out and sets the same values.
#include <benchmark/benchmark.h>

#include <cmath>

#include "effects/tweens/DorvoTweenAlpha.h"
#include "effects/tweens/DorvoTweenMove.h"
#include "effects/tweens/DorvoTweenRotation.h"
#include "effects/tweens/DorvoTweenScale.h"
#include "effects/wrappers/DorvoAnimTweenMove.h"
#include "effects/wrappers/DorvoAnimTweenRotation.h"
#include "effects/wrappers/DorvoAnimTweenScale.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"

using namespace dorvo;

namespace {

// With steps of 1/30 a tween would need 3,000,000 frames to end.
constexpr float duration = 1e5f;  // none ends while it is measured
constexpr Vector3 end(100, 50, 0);

// The 5,000 bare objects that both kinds of benchmark work on. The fixed step makes the values set
// in a frame independent of how long the frame took.
struct Crowd {
    Crowd() {
        log::setPrinting(false);
        Clock::setStep(1 / 30.0);
        for (int i = 0; i < 5000; ++i) objects.push_back(SceneObject::make());
    }
    /// Really freed, or the next crowd would be scattered between the remains of this one.
    ~Crowd() {
        // The references go first, since an object that is still held can't be freed. The frame
        // comes last, so that work put off until then doesn't fall to the next benchmark.
        objects.clear();
        World::clearScene();
        World::frame();
    }
    std::vector<Ref<SceneObject>> objects;
};

// What is tweened: where an object keeps it, and how it is set by hand.
struct OnTransform {
    static Transform& of(SceneObject& object) { return object.transform(); }
};
struct Move : OnTransform {
    static void set(Transform& it, float part) { it.setLocalPosition(end * part); }
};
struct Scale : OnTransform {
    static void set(Transform& it, float part) { it.setLocalScale(end * part); }
};
struct Rotation : OnTransform {
    static void set(Transform& it, float part) { it.setLocalEulerAngles(end * part); }
};
// Unlike the transforms, an image has to be added first, so of() is to be called once for each
// object.
struct Alpha {
    static Image& of(SceneObject& object) { return *object.add<Image>(); }
    static void set(Image& it, float part) { it.setColor({1, 1, 1, end.x * part}); }
};

template <class What>
void plainLoop(benchmark::State& bench) {
    Crowd crowd;
    // The expression inside decltype isn't run, so no image is added here; that happens in the
    // loop below.
    std::vector<decltype(&What::of(*crowd.objects[0]))> holders;
    for (const Ref<SceneObject>& object : crowd.objects) holders.push_back(&What::of(*object));
    std::vector<float> parts(holders.size());
    for (auto _ : bench) {
        // The frame is measured here too, so that the difference to the tweens is the cost of the
        // tweens alone.
        World::frame();
        for (std::size_t i = 0; i < parts.size(); ++i) {
            parts[i] += static_cast<float>(Clock::delta()) / duration;
            // The sine over a quarter turn starts fast and ends slowly: half of the time gives
            // 0.707 of the way, an x of 70.7 for an end of 100.
            What::set(*holders[i], std::sin(1.5708f * parts[i]));
        }
    }
}

template <class What, class Kind>
void tweens(benchmark::State& bench) {
    Crowd crowd;
    std::vector<Ref<Kind>> all;
    // Called for its effect: Alpha gets its image before a tween is made for the object. For a
    // transform nothing happens.
    for (const Ref<SceneObject>& object : crowd.objects) What::of(*object);
    for (const Ref<SceneObject>& object : crowd.objects) {
        Kind& tween = *all.emplace_back(create<Kind>(object, duration));
        tween.setToPos(end);
        // The two families keep their easing in different fields, and only the branch that fits
        // Kind is compiled.
        if constexpr (std::is_base_of_v<DorvoTweenBase, Kind>)
            tween.methodType = static_cast<std::int32_t>(UITweener::Method::EaseOut);
        else
            tween.easeType = Ease::outSine;
        tween.play();
    }
    // One frame ahead of the measurement takes the work that tweens do when they begin.
    World::frame();
    for (auto _ : bench) World::frame();
    // Ended while their objects still exist, as the crowd is destroyed after this.
    for (const Ref<Kind>& tween : all) tween->Dispose();
}

void timed(benchmark::internal::Benchmark* one) { one->Unit(benchmark::kMicrosecond); }

}  // namespace

// Each plain loop is the base for the tweens listed after it, which change the same property.
BENCHMARK(plainLoop<Move>)->Apply(timed);
BENCHMARK(tweens<Move, DorvoTweenMove>)->Apply(timed);
BENCHMARK(tweens<Move, DorvoAnimTweenMove>)->Apply(timed);
BENCHMARK(plainLoop<Scale>)->Apply(timed);
BENCHMARK(tweens<Scale, DorvoTweenScale>)->Apply(timed);
BENCHMARK(tweens<Scale, DorvoAnimTweenScale>)->Apply(timed);
BENCHMARK(plainLoop<Rotation>)->Apply(timed);
BENCHMARK(tweens<Rotation, DorvoTweenRotation>)->Apply(timed);
BENCHMARK(tweens<Rotation, DorvoAnimTweenRotation>)->Apply(timed);
BENCHMARK(plainLoop<Alpha>)->Apply(timed);
BENCHMARK(tweens<Alpha, DorvoTweenAlpha>)->Apply(timed);

BENCHMARK_MAIN();
