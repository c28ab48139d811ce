#pragma once
#include <string>

namespace dorvo {

/// The game's side of the service that collects crashes.
class CrashReporter {
public:
    /// Once, and never in the editor. The launch calls it when the configuration has been read.
    static void start();
    /// Reports name the player's device, behind this text.
    static void nameUser(const std::string& prefix);

    static inline bool isWanted = true;

private:
    static inline bool isStarted_ = false;
};

}  // namespace dorvo
