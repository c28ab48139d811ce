/*
 * Lets libsndfile read a sound from bytes in memory, by way of callbacks that move position_
 * through them. The constructor opens the file and takes over its length, rate and channels; when
 * that fails, file_ stays null, read answers 0 and seek does nothing.
 */
#include "engine/sound/SoundReader.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>

namespace dorvo {

SoundReader::SoundReader(std::shared_ptr<const std::vector<std::uint8_t>> file) : bytes_(std::move(file)) {
    // One table serves all readers, and what differs arrives as self. libsndfile keeps that
    // pointer, so a reader must stay where it was built.
    static SF_VIRTUAL_IO access{
        [](void* self) { return static_cast<sf_count_t>(static_cast<SoundReader*>(self)->bytes_->size()); },
        [](sf_count_t offset, int whence, void* self) -> sf_count_t {
            auto& reader = *static_cast<SoundReader*>(self);
            auto size = static_cast<sf_count_t>(reader.bytes_->size());
            sf_count_t from = whence == SEEK_CUR ? reader.position_ : whence == SEEK_END ? size : 0;
            return reader.position_ = std::clamp<sf_count_t>(from + offset, 0, size);
        },
        [](void* into, sf_count_t count, void* self) -> sf_count_t {
            auto& reader = *static_cast<SoundReader*>(self);
            // The position stays within the file, so this can't go below 0: at 90 of 100 bytes, a
            // request for 64 gets 10.
            count = std::min(count, static_cast<sf_count_t>(reader.bytes_->size()) - reader.position_);
            std::memcpy(into, reader.bytes_->data() + reader.position_, static_cast<std::size_t>(count));
            reader.position_ += count;
            return count;
        },
        [](const void*, sf_count_t, void*) -> sf_count_t { return 0; },
        [](void* self) -> sf_count_t { return static_cast<SoundReader*>(self)->position_; }};
    SF_INFO info{};
    if (bytes_->empty()) return;
    file_ = sf_open_virtual(&access, SFM_READ, &info, this);
    if (!file_) return;
    samples_ = info.frames;
    sampleRate_ = info.samplerate;
    channels_ = info.channels;
}

SoundReader::~SoundReader() {
    if (file_) sf_close(static_cast<SNDFILE*>(file_));
}

// Also true for a file that didn't open, whose samples_ is 0, so isOpen has to be asked first.
bool SoundReader::knowsItsLength() const { return samples_ != SF_COUNT_MAX; }

std::int64_t SoundReader::read(float* into, std::int64_t count) {
    return file_ ? sf_readf_float(static_cast<SNDFILE*>(file_), into, count) : 0;
}
void SoundReader::seek(std::int64_t sample) {
    if (file_) sf_seek(static_cast<SNDFILE*>(file_), std::clamp<std::int64_t>(sample, 0, samples_), SEEK_SET);
}

}  // namespace dorvo
