#pragma once
#include <cstdint>

namespace dorvo {

/// How many frames a second the game really makes. Budgets of work a frame follow it.
class FrameRate {
public:
    /// Called in every frame.
    static void measure();
    /// Over the last fifth of a second; 0 while the game's time stands still.
    static std::int32_t measured();
    /// The measured rate, or the configured one while too little was measured.
    static std::int32_t current();
};

}  // namespace dorvo
