#pragma once
#include "host/Options.h"

namespace dorvo {

/// Brings the app up as far as its main scene, as it was asked to run. The frames are the caller's.
void start(const Options& options);

}  // namespace dorvo
