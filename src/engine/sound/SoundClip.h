#pragma once
#include <memory>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/object/Value.h"

namespace dorvo {

/// A recorded sound: Ogg Vorbis, WAV, FLAC, MP3 or AMR. All but AMR stay packed, and are unpacked while it plays.
class SoundClip : public Asset {
public:
    static void describe(ClassOf<SoundClip>& it);

    /// None when the bytes are no sound, or one that no device plays. A file that was cut off is as long as what is
    /// left of it.
    static Ref<SoundClip> load(const std::string& name, Bytes file);

    /// In seconds.
    double length() const { return static_cast<double>(samples_) / sampleRate_; }
    /// Samples of each channel in a second.
    std::int32_t sampleRate() const { return sampleRate_; }
    /// Samples of each channel.
    std::int64_t samples() const { return samples_; }
    std::int32_t channels() const { return channels_; }

    /// The file, for whoever unpacks it on another thread.
    const std::shared_ptr<const Bytes>& file() const { return file_; }

private:
    std::shared_ptr<const Bytes> file_;
    std::int64_t samples_ = 0;
    std::int32_t sampleRate_ = 1, channels_ = 1;
};

}  // namespace dorvo
