/*
 * Unpacks stretches of a clip on demand and turns them into samples of one channel or into a
 * spectrum. Both go through unpack, which keeps a sliding window of interleaved samples, so that a
 * request a little further on reads just what is new. For a spectrum, prepare sets up buffers that
 * stay until the number of bins changes. Calls share the reader and these buffers, so they mustn't
 * overlap.
 */
#include "engine/sound/SoundAnalyser.h"

#include <kissfft/kiss_fftr.h>

#include <algorithm>
#include <bit>
#include <numbers>

#include "engine/object/Error.h"
#include "engine/sound/SoundClip.h"

namespace dorvo {

SoundAnalyser::SoundAnalyser(const SoundClip& clip) : reader_(clip.file()) {}

void SoundAnalyser::unpack(std::int64_t first, std::int64_t count) {
    int channels = reader_.channels();
    auto held = [&] { return std::ssize(unpacked_) / channels; };
    // To read over a short gap costs less than to seek.
    if (first < first_ || first > first_ + held() + reader_.sampleRate() / 4) {
        reader_.seek(first_ = first);
        unpacked_.clear();
    }
    // After 2048 samples from 0, a request for 2048 from 735 finds 2048 held and reads the missing
    // 735.
    std::int64_t before = held(), missing = first + count - first_ - before;
    if (missing > 0) {
        unpacked_.resize((before + missing) * channels);  // silence, where the clip has no more
        reader_.read(unpacked_.data() + before * channels, missing);
    }
    unpacked_.erase(unpacked_.begin(), unpacked_.begin() + (first - first_) * channels);
    first_ = first;
}

void SoundAnalyser::samples(std::int64_t first, int channel, std::span<float> into) {
    int channels = reader_.channels();
    channel = std::clamp(channel, 0, channels - 1);  // a single one is heard on both sides
    unpack(first, std::ssize(into));
    for (std::size_t i = 0; i < into.size(); ++i) into[i] = unpacked_[i * channels + channel];
}

void SoundAnalyser::prepare(std::size_t size) {
    if (size == window_.size()) return;
    kiss_fftr_cfg transform = kiss_fftr_alloc(static_cast<int>(size), 0, nullptr, nullptr);
    // Thrown before window_ changes its size, so that the next call tries again.
    if (!transform) throw std::bad_alloc();
    transform_.reset(transform, kiss_fftr_free);
    wave_.resize(size);
    tones_.resize(size / 2 + 1);
    window_.resize(size);
    for (std::size_t i = 0; i < size; ++i) {
        double angle = 2 * std::numbers::pi * i / size;
        window_[i] = static_cast<float>(0.35875 - 0.48829 * std::cos(angle) + 0.14128 * std::cos(2 * angle) -
                                        0.01168 * std::cos(3 * angle));
    }
}

void SoundAnalyser::spectrum(std::int64_t first, int channel, std::span<float> bins) {
    if (!std::has_single_bit(bins.size())) throw ArgumentError("the bins of a spectrum must be a power of two");
    prepare(2 * bins.size());
    samples(first, channel, wave_);
    for (std::size_t i = 0; i < wave_.size(); ++i) wave_[i] *= window_[i];
    kiss_fftr(transform_.get(), wave_.data(), reinterpret_cast<kiss_fft_cpx*>(tones_.data()));
    // A tone of amplitude 1 sums up to about 0.36 times half the window's length, and bins.size()
    // is that half. The last tone, at half the rate, is left out.
    for (std::size_t i = 0; i < bins.size(); ++i) bins[i] = std::abs(tones_[i]) / bins.size();
}

}  // namespace dorvo
