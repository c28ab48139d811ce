/*
 * Draws one clip for the mixer: blocks are read from the clip's file, converted by SDL to stereo
 * floats at the device's rate, and added to the output with a gain that moves a little from pair
 * to pair. Other threads steer it through atomics that addTo() reads at most once a call, so a
 * change takes hold at the next one. After end() the stream is gone, and addTo() must not be
 * called again.
 */
#include "engine/sound/SoundVoice.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/object/Error.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundReader.h"

namespace dorvo {
namespace {

/// From silence to full volume: five milliseconds.
constexpr int fadeSamples = SoundVoice::rate / 200;
constexpr int pairSize = 2 * sizeof(float);

}  // namespace

/// The clip as the device wants it: two sides, at its rate.
class SoundVoice::Stream {
public:
    Stream(const SoundClip& clip, double position)
        : reader_(clip.file()),
          block_(blockSamples * clip.channels()),
          converter_(SDL_NewAudioStream(AUDIO_F32SYS, clip.channels(), clip.sampleRate(), AUDIO_F32SYS, 2, rate)) {
        if (!converter_) throw Error(std::string("a sound can't be converted: ") + SDL_GetError());
        if (position > 0) reader_.seek(std::llround(position * clip.sampleRate()));
    }
    ~Stream() { SDL_FreeAudioStream(converter_); }

    /// So many pairs, or what is left.
    const std::vector<float>& take(int count, bool loops) {
        // However short a looping clip is, the other voices get their turn.
        for (int reads = 0; reads < 512 && waiting() < count && !(isRead_ && waiting() >= left()); ++reads)
            refill(loops);
        // Once the file is read, the converter also holds the silence from refill(); left() keeps
        // that out of the result.
        count = std::min({count, waiting(), left()});
        taken_.resize(2 * count);
        if (count > 0) SDL_AudioStreamGet(converter_, taken_.data(), count * pairSize);
        left_ -= count;
        return taken_;
    }
    bool hasEnded() const { return isRead_ && left() == 0; }

private:
    static constexpr int blockSamples = 1024;

    int waiting() const { return SDL_AudioStreamAvailable(converter_) / pairSize; }
    int left() const { return static_cast<int>(std::lround(left_)); }

    void refill(bool loops) {
        std::int64_t read = isRead_ ? 0 : reader_.read(block_.data(), blockSamples);
        if (read <= 0 && loops && !isRead_) {
            reader_.seek(0);
            read = reader_.read(block_.data(), blockSamples);
        }
        // Kept as a fraction: 1024 samples at 48000 make 940.8 pairs, and rounding every block
        // would shift the end.
        left_ += static_cast<double>(std::max<std::int64_t>(read, 0)) * rate / reader_.sampleRate();
        if (read <= 0) {  // the converter holds the last moments until something follows them
            isRead_ = true;
            std::ranges::fill(block_, 0.0f);
            read = blockSamples;
        }
        int bytes = static_cast<int>(read * reader_.channels() * sizeof(float));
        if (SDL_AudioStreamPut(converter_, block_.data(), bytes) == 0) return;
        // When a block can't be converted, the clip ends with what already came out.
        isRead_ = true;
        left_ = waiting();
    }

    SoundReader reader_;
    std::vector<float> block_, taken_;
    SDL_AudioStream* converter_;
    bool isRead_ = false;  // to its end
    double left_ = 0;      // pairs that are still to come out of what was read
};

SoundVoice::SoundVoice(const SoundClip& clip, double position)
    : stream_(std::make_unique<Stream>(clip, position)),
      length_(clip.length()),
      position_(position),
      fadesIn_(position > 0) {}
SoundVoice::~SoundVoice() = default;

void SoundVoice::end() {
    // The stream goes first, so whoever sees hasEnded() knows that the converter is gone.
    stream_ = nullptr;
    ended_ = true;
}

void SoundVoice::addTo(float* output, int count, bool isHeard, bool isHeld) {
    bool stops = isStopped, rests = stops || isPaused || isHeld;
    // An unheard voice is still drawn in full at gain 0, so its position moves on; a resting one
    // stands still once it has faded out.
    float wanted = rests || !isHeard ? 0 : volume.load();
    if (!std::exchange(fadesIn_, true)) gain_ = wanted;
    // Takes just what the fade still needs: 110 pairs from a gain of 0.5, none from 0.
    if (rests) count = std::min(count, static_cast<int>(std::ceil(gain_ * fadeSamples)));

    const std::vector<float>& samples = stream_->take(count, loops);
    for (std::size_t i = 0; i < samples.size(); i += 2) {
        gain_ = std::clamp(wanted, gain_ - 1.0f / fadeSamples, gain_ + 1.0f / fadeSamples);
        for (std::size_t side : {i, i + 1})
            if (std::isfinite(samples[side])) output[side] += gain_ * samples[side];  // a file may hold anything
    }
    position_ = std::fmod(position_ + static_cast<double>(samples.size() / 2) / rate, length_);
    if (stream_->hasEnded() || (stops && gain_ == 0)) end();
}

}  // namespace dorvo
