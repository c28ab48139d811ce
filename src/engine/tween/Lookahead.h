#pragma once
#include <cstddef>

namespace dorvo {

/// Thousands of tweens don't fit into the processor's cache, and waiting for each takes longer than stepping it. But
/// they come in the same order in every frame. So each says which memory it works on, and in the next frame that is
/// asked for a few turns early. The addresses are never read: one that has gone stale only wastes a fetch.
class Lookahead {
public:
    Lookahead() = delete;

    /// Once a frame, after the last tween.
    static void rewind() { turn_ = 0; }
    static void take(const void* tween, const void* itsValues, const void* target) {
        std::size_t turn = turn_++;
        turns_[turn % remembered] = {tween, itsValues, target};
        const Turn& coming = turns_[(turn + early) % remembered];
        if (!coming.target) return;
        fetch(coming.tween);
        fetch(coming.values);
        fetch(coming.target);
    }

private:
    struct Turn {
        const void *tween, *values, *target;
    };
    static void fetch(const void* start) {
        __builtin_prefetch(start);
        __builtin_prefetch(static_cast<const char*>(start) + cacheLine);
    }

    static constexpr std::size_t remembered = 16384, early = 8, cacheLine = 64;
    static inline Turn turns_[remembered];
    static inline std::size_t turn_ = 0;
};

}  // namespace dorvo
