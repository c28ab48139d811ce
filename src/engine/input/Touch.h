#pragma once
#include <cstdint>

#include "engine/object/Math.h"

namespace dorvo {

/// A finger on the screen. The left mouse button makes one too.
struct Touch {
    enum class Phase { began, moved, stationary, ended, canceled };

    std::int32_t index = 0;  // its own as long as it lasts: the lowest that was free when it came down
    Phase phase = Phase::began;
    Vector2 position{0};   // in pixels from the bottom left of the screen
    Vector2 delta{0};      // since the last frame
    bool isMouse = false;  // the left button, not a finger: its place stays when it is released
};

}  // namespace dorvo
