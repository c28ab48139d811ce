#pragma once
#include <atomic>
#include <memory>

namespace dorvo {

class SoundClip;

/// One clip on its way to the player's ears. Whoever started it may change it at any time, while the mixer draws from
/// it on its own thread. It never cuts a wave in mid-swing, which would click: every change is a fade of some
/// milliseconds.
class SoundVoice {
public:
    /// Samples of each of the two sides in a second.
    static constexpr int rate = 44100;

    /// From a position in seconds on.
    SoundVoice(const SoundClip& clip, double position);
    ~SoundVoice();

    std::atomic<float> volume = 1;
    std::atomic<bool> loops = false;
    std::atomic<bool> isPaused = false;
    std::atomic<bool> isStopped = false;

    /// How far in its clip it has come, in seconds.
    double position() const { return position_; }
    bool hasEnded() const { return ended_; }

    /// For the mixer: adds so many pairs of samples to its output, as far as they are heard and not held back.
    void addTo(float* output, int count, bool isHeard, bool isHeld);
    /// For the mixer: nobody will draw from it again. Its converter goes now, since it mustn't outlive the device.
    void end();

private:
    class Stream;
    std::unique_ptr<Stream> stream_;
    const double length_;
    std::atomic<double> position_;
    std::atomic<bool> ended_ = false;
    float gain_ = 0;        // on its way to the volume
    bool fadesIn_ = false;  // the beginning of a clip comes as sharply as it was recorded
};

}  // namespace dorvo
