#pragma once
#include <cstdint>

namespace dorvo {

template <class T>
class ClassOf;

/// All time. It is sampled once a frame, so that everything in a frame sees the same moment, and runs by real time or
/// by a fixed step. A run with a fixed step starts at a fixed date: it repeats exactly.
class Clock {
public:
    Clock() = delete;
    static void describe(ClassOf<Clock>& it);

    /// From now on each frame takes this many seconds; 0 is real time.
    static void setStep(double seconds);
    static bool isStepped();
    /// The next frame begins.
    static void sample();
    /// Time went by without frames, as while the app was in the background. The clocks go on, but no frame was so long.
    static void skip(double seconds);

    /// 1 in the first frame.
    static std::int64_t frame();
    /// Seconds since the start, stretched by the time scale.
    static double time();
    /// Seconds since the start, whatever the time scale.
    static double realTime();
    /// How long the last frame took.
    static double delta();
    static double realDelta();

    /// The physics goes by game time too, in steps of this length. Inside one, that is what `delta` answers.
    static constexpr double fixedStep = 0.02;
    /// The moment of its latest step.
    static double fixedTime();
    /// Calls `step` for each that is due. After a long frame it leaves out all but the last few.
    static void runFixedSteps(void (*step)());

    static double scale();
    static void setScale(double scale);

    /// The wall clock in ticks of 100 ns since the start of year 1, in UTC. It moves on within a frame, unless the
    /// step is fixed.
    static std::int64_t utcTicks();
    /// The same in the time zone of this device.
    static std::int64_t localTicks();
    /// How far the device's time zone was ahead of UTC at a moment, in seconds.
    static std::int64_t zoneOffset(std::int64_t secondsSince1970);

    static constexpr std::int64_t ticksPerSecond = 10'000'000;
    static constexpr std::int64_t ticksIn1970 = 621'355'968'000'000'000;
};

/// Chance. One generator for all, which can be seeded.
class Random {
public:
    Random() = delete;
    static void describe(ClassOf<Random>& it);

    static void seed(std::uint64_t seed);
    /// From 0 to 1, both included.
    static float unit();
    /// From `lowest` to `highest`, both included.
    static float between(float lowest, float highest);
    /// From `lowest` up to and without `end`; `lowest` when there is nothing between.
    static std::int32_t whole(std::int32_t lowest, std::int32_t end);
};

}  // namespace dorvo
