#pragma once
#include <functional>

namespace dorvo::testing {

/// Runs frames until something is so. False when it isn't after so many seconds.
bool framesUntil(const std::function<bool()>& condition, double seconds = 5);

}  // namespace dorvo::testing
