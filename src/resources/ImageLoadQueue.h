#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// Starts picture loads, a few in a frame.
class ImageLoadQueue {
public:
    static void Update() { log::notBuiltYet("ImageLoadQueue::Update"); }
};

}  // namespace dorvo
