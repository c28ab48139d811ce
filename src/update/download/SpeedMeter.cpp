/*
 * Turns byte counts into a smoothed speed through a ring of five slots.
 */
#include "update/download/SpeedMeter.h"

#include <numeric>

namespace dorvo::Tolvane {

void SpeedMeter::sample(double seconds) {
    // A span under a millisecond leaves the slot's old speed, so nothing divides by zero.
    if (seconds >= 0.001) speeds_[speedIndex_] = static_cast<std::int64_t>(deltaSize_ / seconds);
    speedIndex_ = (speedIndex_ + 1) % speeds_.size();
    deltaSize_ = 0;
}

// After a first sample of 1000 this gives 200.
std::int64_t SpeedMeter::currSpeed() const {
    return std::accumulate(speeds_.begin(), speeds_.end(), std::int64_t(0)) / std::ssize(speeds_);
}

}  // namespace dorvo::Tolvane
