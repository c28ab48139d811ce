#pragma once
#include <cstdint>
#include <memory>
#include <vector>

namespace dorvo {

/// Unpacks the samples of a sound file that lies in memory. Each thread needs its own.
class SoundReader {
public:
    explicit SoundReader(std::shared_ptr<const std::vector<std::uint8_t>> file);
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;

    /// Whether it is a sound at all.
    bool isOpen() const { return file_ != nullptr; }
    /// An Ogg file has it at its end, which may be missing.
    bool knowsItsLength() const;
    std::int64_t samples() const { return samples_; }
    std::int32_t sampleRate() const { return sampleRate_; }
    std::int32_t channels() const { return channels_; }

    /// Samples of all channels, side by side, from -1 to 1. Answers how many of each channel there were.
    std::int64_t read(float* into, std::int64_t count);
    void seek(std::int64_t sample);

private:
    std::shared_ptr<const std::vector<std::uint8_t>> bytes_;
    std::int64_t position_ = 0;  // in the file
    void* file_ = nullptr;
    std::int64_t samples_ = 0;
    std::int32_t sampleRate_ = 1, channels_ = 1;
};

}  // namespace dorvo
