/*
 * Keeps the game's clocks, converts them to calendar ticks, and draws random numbers. `sample`
 * advances real and scaled time once per frame, and `runFixedSteps` then catches up with the
 * scaled time in steps of 0.02 seconds. With a step set, the frame length and the date no longer
 * depend on the machine's clocks. The `describe` functions register both classes by name.
 */
#include "engine/time/Clock.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <random>

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"

namespace dorvo {
namespace {

using Steady = std::chrono::steady_clock;

double step = 0;
std::int64_t frameNumber = 0;
std::atomic<double> realNow = 0;  // workers ask for the time too
double now = 0, lastDelta = 0, lastRealDelta = 0, timeScale = 1;
std::int64_t fixedSteps = 0;
constexpr std::int64_t mostFixedSteps = 16;  // in one frame
Steady::time_point lastSample;
constexpr std::int64_t steppedStart = 1'704'067'200;  // 2024-01-01 00:00 UTC

// Seeded by chance on first use; `Random::seed` replaces that state.
std::mt19937_64& generator() {
    static std::mt19937_64 engine{std::random_device{}()};
    return engine;
}

}  // namespace

void Clock::setStep(double seconds) { step = seconds; }
bool Clock::isStepped() { return step > 0; }

void Clock::sample() {
    auto sampled = Steady::now();
    // By real time the first frame thus has a delta of 0; with a step it already has the full
    // step.
    if (++frameNumber == 1) lastSample = sampled;
    lastRealDelta = step > 0 ? step : std::chrono::duration<double>(sampled - lastSample).count();
    lastSample = sampled;
    // With a step of 0.02 and a scale of 0.5, real time gains 0.02 and game time 0.01.
    lastDelta = lastRealDelta * timeScale;
    realNow += lastRealDelta;
    now += lastDelta;
}

void Clock::skip(double seconds) {
    realNow += seconds;
    now += seconds * timeScale;
    // Moves the last sample along, so the next one doesn't count the gap again: after a skip of 30
    // seconds, a sample 30.02 seconds after the last gives a delta of 0.02.
    lastSample += std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(seconds));
}

void Clock::runFixedSteps(void (*step)()) {
    // The small addend makes up for rounding: a quotient of 2.9999999 still counts as 3 steps. The
    // clamp keeps the value in a range that the cast can hold, and makes negative time 0.
    auto due = static_cast<std::int64_t>(std::clamp(now / fixedStep + 1e-6, 0.0, 1e18));
    // With 100 steps done and 150 due, the count jumps to 134 and 16 are run. `fixedTime` jumps
    // with it.
    fixedSteps = std::max(fixedSteps, due - mostFixedSteps);
    // Puts the fixed step in place of the frame's delta and restores it at the end of the scope,
    // also when a step throws.
    struct FrameDelta {
        double seconds = std::exchange(lastDelta, fixedStep);
        ~FrameDelta() { lastDelta = seconds; }
    } kept;
    while (fixedSteps < due) {
        // Counted first, so that inside the step `fixedTime` is already that step's moment: 0.02
        // in the first.
        ++fixedSteps;
        step();
    }
}

double Clock::fixedTime() { return fixedSteps * fixedStep; }
std::int64_t Clock::frame() { return frameNumber; }
double Clock::time() { return now; }
double Clock::realTime() { return realNow; }
double Clock::delta() { return lastDelta; }
double Clock::realDelta() { return lastRealDelta; }
double Clock::scale() { return timeScale; }
void Clock::setScale(double scale) { timeScale = finite(scale, "the time scale"); }

std::int64_t Clock::utcTicks() {
    // Built on `realNow`, so the date stands still within a frame and ignores the time scale.
    if (step > 0)
        return ticksIn1970 + steppedStart * ticksPerSecond + static_cast<std::int64_t>(realNow * ticksPerSecond);
    auto since1970 = std::chrono::system_clock::now().time_since_epoch();
    return ticksIn1970 + std::chrono::duration_cast<std::chrono::nanoseconds>(since1970).count() / 100;
}

std::int64_t Clock::localTicks() {
    std::int64_t utc = utcTicks();
    return utc + zoneOffset((utc - ticksIn1970) / ticksPerSecond) * ticksPerSecond;
}

std::int64_t Clock::zoneOffset(std::int64_t secondsSince1970) {
    std::time_t moment = secondsSince1970;
    std::tm local{};
    // Fills a buffer of its own, unlike `localtime`, whose result is shared. The offset includes
    // summer time where it holds at that moment.
    localtime_r(&moment, &local);
    return local.tm_gmtoff;
}

void Random::seed(std::uint64_t seed) { generator().seed(seed); }
// Keeps the top 24 bits, which a float holds exactly. The largest, 16777215, gives exactly 1.
float Random::unit() { return static_cast<float>(static_cast<double>(generator()() >> 40) / 16777215.0); }
float Random::between(float lowest, float highest) { return lowest + (highest - lowest) * unit(); }
std::int32_t Random::whole(std::int32_t lowest, std::int32_t end) {
    if (end <= lowest) return lowest;
    // Widened before subtracting, since the distance can exceed 32 bits with sign. From 3 to 7 the
    // range is 4, and the remainders 0 to 3 give 3 to 6.
    std::uint64_t range = static_cast<std::uint64_t>(static_cast<std::int64_t>(end) - lowest);
    return static_cast<std::int32_t>(lowest + static_cast<std::int64_t>(generator()() % range));
}

void Clock::describe(ClassOf<Clock>& it) {
    it.name("Time");
    it.staticProperty("frameCount", &Clock::frame);
    it.staticProperty("time", &Clock::time);
    it.staticProperty("realTime", &Clock::realTime);
    it.staticProperty("deltaTime", &Clock::delta);
    it.staticProperty("realDeltaTime", &Clock::realDelta);
    it.staticProperty("fixedTime", &Clock::fixedTime);
    // Has no setter, as the length is a constant.
    it.staticProperty("fixedDeltaTime", [] { return fixedStep; });
    it.staticProperty("timeScale", &Clock::scale, &Clock::setScale);
}

void Random::describe(ClassOf<Random>& it) {
    it.staticProperty("value", &Random::unit);
    it.function("Range", &Random::between);
    it.function("Whole", &Random::whole);
}
DORVO_CLASS(Clock);
DORVO_CLASS(Random);

}  // namespace dorvo
