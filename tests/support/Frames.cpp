/*
 * Runs the game's frames on the calling thread until a condition holds or real time is up.
 */
#include "support/Frames.h"

#include <chrono>
#include <thread>

#include "engine/scene/World.h"

namespace dorvo::testing {

bool framesUntil(const std::function<bool()>& condition, double seconds) {
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!condition()) {
        // Checked after the condition, so one that already holds needs no frame.
        if (std::chrono::steady_clock::now() > end) return false;
        World::frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

}  // namespace dorvo::testing
