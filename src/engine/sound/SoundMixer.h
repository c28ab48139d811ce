#pragma once
#include <atomic>
#include <memory>

namespace dorvo {

class SoundClip;

/// Adds up what plays and hands it to the sound device, on the device's own thread. Without a device there are no
/// voices, and nobody misses them: sources keep their own time.
class SoundMixer {
public:
    /// One clip on its way to the player's ears. Whoever started it may change it at any time.
    struct Voice {
        std::atomic<float> volume = 1;
        std::atomic<bool> loops = false;
        std::atomic<bool> isPaused = false;
        std::atomic<bool> isStopped = false;
    };

    /// False when there is no device.
    static bool open();
    static void close();
    /// Silence, for an app in the background.
    static void setPaused(bool paused);
    /// Whether anybody listens.
    static void setHeard(bool heard);

    /// None without a device.
    static std::shared_ptr<Voice> start(const SoundClip& clip, double position);
};

}  // namespace dorvo
