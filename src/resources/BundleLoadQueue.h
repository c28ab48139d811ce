#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// Opens asset packages, a few in a frame.
class BundleLoadQueue {
public:
    static void Update() { log::notBuiltYet("BundleLoadQueue::Update"); }
    static inline bool immCall = false;  // at once instead
};

}  // namespace dorvo
