#pragma once
#include <string>

namespace dorvo {

/// A stopwatch for developers: logs how long something took.
class WatchFun {
public:
    static void start();
    static void stop(const std::string& label);
    // The same with the time of day, in the editor alone.
    static void startEditor();
    static void stopEditor(const std::string& label);
};

}  // namespace dorvo
