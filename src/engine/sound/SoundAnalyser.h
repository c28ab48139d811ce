#pragma once
#include <complex>
#include <memory>
#include <span>
#include <vector>

#include "engine/sound/SoundReader.h"

struct kiss_fftr_state;

namespace dorvo {

class SoundClip;

/// Looks into a clip at a position, with or without a device. It is made for being asked in every frame, a little
/// further on each time: then nothing is unpacked twice.
class SoundAnalyser {
public:
    explicit SoundAnalyser(const SoundClip& clip);

    /// The samples of one channel from the one at `first` on; silence behind the end.
    void samples(std::int64_t first, int channel, std::span<float> into);
    /// The magnitudes of twice as many samples under a Blackman-Harris window. The bins, a power of two, share the
    /// frequencies up to half the clip's rate; a tone reads about 0.36 times its amplitude.
    void spectrum(std::int64_t first, int channel, std::span<float> bins);

private:
    void unpack(std::int64_t first, std::int64_t count);
    void prepare(std::size_t size);

    SoundReader reader_;
    std::vector<float> unpacked_;  // all channels, up to where the reader stands
    std::int64_t first_ = 0;       // of those

    std::shared_ptr<kiss_fftr_state> transform_;
    std::vector<float> window_, wave_;
    std::vector<std::complex<float>> tones_;
};

}  // namespace dorvo
