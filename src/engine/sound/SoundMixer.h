#pragma once
#include <memory>

namespace dorvo {

class SoundVoice;

/// Adds up what plays and hands it to the sound device, on the device's own thread. Without a device there are no
/// voices, and nobody misses them: sources keep their own time.
class SoundMixer {
public:
    /// False when there is no device.
    static bool open();
    static bool isOpen();
    static void close();
    /// While the game is paused, every voice waits where it is.
    static void setPaused(bool paused);
    /// Whether anybody listens.
    static void setHeard(bool heard);

    /// Kept until it has ended.
    static void play(const std::shared_ptr<SoundVoice>& voice);
};

}  // namespace dorvo
