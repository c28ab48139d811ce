#include "base/FrameRate.h"

#include "config/DorvoEngConfig.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

constexpr double period = 0.2;  // seconds over which the frames are averaged

double secondsLeft = period, sum = 0;
std::int32_t frames = 0, rate = 0;

}  // namespace

void FrameRate::measure() {
    if (Clock::realDelta() <= 0) return;
    secondsLeft -= Clock::realDelta();  // by game time the period would never end in a pause
    sum += Clock::scale() > 0 ? 1 / Clock::realDelta() : 0;
    ++frames;
    if (secondsLeft > 0) return;
    rate = static_cast<std::int32_t>(sum / frames);
    secondsLeft = period;
    sum = frames = 0;
}

std::int32_t FrameRate::measured() { return rate; }
std::int32_t FrameRate::current() { return rate > 5 ? rate : DorvoEngConfig::targetFrameRate; }

}  // namespace dorvo
