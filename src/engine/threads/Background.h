#pragma once
#include <cstdint>
#include <functional>

namespace dorvo {

/// Long work beside the frames. A few pieces run at a time, each on a worker, so a later one may end first.
class Background {
public:
    Background() = delete;

    /// Pieces from this size on leave a worker to the smaller ones, however many they are.
    static constexpr std::int64_t large = 128 << 10;

    /// `work` runs on a worker, with nothing but its own and shared plain data. Then `finish` runs on the main thread
    /// at the start of a later frame. In a run with a fixed step that is always the next one, so that it repeats
    /// exactly. Those of one frame finish in the order in which they were asked for.
    /// `size` is about how many bytes it reads; `large` where that isn't known.
    static void run(std::int64_t size, std::function<void()> work, std::function<void()> finish);

    /// The frame loop calls it.
    static void finishReady();
};

}  // namespace dorvo
