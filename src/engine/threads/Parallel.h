#pragma once
#include <functional>

namespace dorvo {

/// Work within a frame that falls into pieces which don't touch each other.
class Parallel {
public:
    Parallel() = delete;

    /// Runs `piece` for each number from 0 up to and without `count`, and returns when all are done. When the work is
    /// `large`, a few workers help the main thread with it; it never waits for one that hasn't begun. Where pieces
    /// fail, the others still run, and then the first error is thrown. A piece can't call this again.
    static void forEach(int count, bool large, const std::function<void(int)>& piece);
};

}  // namespace dorvo
