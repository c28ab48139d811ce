#pragma once
#include <cstdint>
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

/// The app as the system sees it: what it is called, what the game asks of its device, and what it may ask the system
/// to do.
class Application : public Object {
public:
    static void describe(ClassOf<Application>& it);

    static const std::string& identifier();
    /// Three numbers with dots.
    static const std::string& version();

    /// Frames a second that the host keeps to.
    static std::int32_t targetFrameRate() { return targetFrameRate_; }
    static void setTargetFrameRate(std::int32_t rate) { targetFrameRate_ = rate; }
    /// The size that the game wants; a player who has chosen one keeps it. `Screen` has the real one.
    static std::int32_t windowWidth() { return windowWidth_; }
    static std::int32_t windowHeight() { return windowHeight_; }
    static void setWindowSize(std::int32_t width, std::int32_t height) { windowWidth_ = width, windowHeight_ = height; }

    // What only a phone acts on: it is remembered here.
    static constexpr std::int32_t neverSleep = -1, systemSleep = -2;
    static std::int32_t sleepTimeout() { return sleepTimeout_; }
    static void setSleepTimeout(std::int32_t seconds) { sleepTimeout_ = seconds; }
    enum class Priority { low = 0, belowNormal = 1, normal = 2, high = 4 };
    static Priority backgroundLoadingPriority() { return loadingPriority_; }
    static void setBackgroundLoadingPriority(Priority priority) { loadingPriority_ = priority; }
    static std::int32_t qualityLevel() { return qualityLevel_; }
    static void setQualityLevel(std::int32_t level) { qualityLevel_ = level; }
    static bool isPortraitOnly() { return portraitOnly_; }
    static void setPortraitOnly() { portraitOnly_ = true; }
    /// HTTP requests at once.
    static std::int32_t connectionLimit() { return connectionLimit_; }
    static void setConnectionLimit(std::int32_t limit) { connectionLimit_ = limit; }

    /// Opens an address or a path with the program that the system has for it. Without a window it is only logged.
    static void open(const std::string& address);
    /// The system's clipboard, or one of our own without a window.
    static std::string clipboard();
    static void setClipboard(const std::string& text);

    /// Ends the process at once: no hook runs any more. `World::quit` is the ordinary way.
    [[noreturn]] static void endProcess(int status = 0);
    /// An app on a phone ends its own process when it quits, with status 0. The host spares it when it has more to say.
    static inline bool sparesProcess = false;

private:
    static inline std::int32_t targetFrameRate_ = 30, windowWidth_ = 640, windowHeight_ = 1136, qualityLevel_ = 0;
    static inline std::int32_t sleepTimeout_ = systemSleep, connectionLimit_ = 2;
    static inline Priority loadingPriority_ = Priority::belowNormal;
    static inline bool portraitOnly_ = false;
};

}  // namespace dorvo
