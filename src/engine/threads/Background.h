#pragma once
#include <functional>

namespace dorvo {

/// Long work beside the frames. One piece after another runs on a worker.
class Background {
public:
    Background() = delete;

    /// `work` runs on the worker, with nothing but its own and shared plain data. Then `finish` runs on the main thread
    /// at the start of a later frame. In a run with a fixed step that is always the next one, so that it repeats exactly.
    static void run(std::function<void()> work, std::function<void()> finish);

    /// The frame loop calls it.
    static void finishReady();
};

}  // namespace dorvo
