#pragma once
#include <functional>
#include <string>
#include <vector>

namespace dorvo {

/// Plays touches, keys and pauses from a file, one a line, at their time in seconds since the start:
///
///     {"at": 1.5, "tap": [320, 900]}               pixels from the bottom left of the screen
///     {"at": 2, "down": [320, 500], "finger": 1}   without a finger it is 0
///     {"at": 2.1, "move": [320, 700], "finger": 1}
///     {"at": 2.2, "up": [320, 700], "finger": 1}
///     {"at": 3, "wheel": -1}                       in notches, away from the player is up
///     {"at": 4, "key": "Escape"}                   pressed and let go
///     {"at": 5, "type": "妳好"}
///     {"at": 6, "acceleration": [0, 3, 0]}         in multiples of the earth's gravity
///     {"at": 7, "pause": 2.5}                      the app is in the background for so long, which cancels all touches
class InputRecording {
public:
    /// Fails with a line that says what is wrong, and where.
    explicit InputRecording(const std::string& file);
    /// Hands over what is due in this frame.
    void poll();

private:
    struct Step {
        double at;
        std::function<void()> happen;
    };
    std::vector<Step> steps_;
    std::size_t next_ = 0;
};

}  // namespace dorvo
