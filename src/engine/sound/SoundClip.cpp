/*
 * Builds clips from the bytes of a sound file, and answers nullptr for those it refuses. load
 * turns AMR into WAV first, opens the bytes with a reader that lasts for this call, checks
 * channels and rate, and takes the length from the file or by unpacking it once. The clip shares
 * ownership of the bytes, so a reader elsewhere can outlast it.
 */
#include "engine/sound/SoundClip.h"

#include "engine/object/ClassOf.h"
#include "engine/sound/Amr.h"
#include "engine/sound/SoundReader.h"

namespace dorvo {
namespace {

constexpr std::int32_t lowestRate = 1000, highestRate = 192'000, mostChannels = 8;

/// For a file that doesn't say how long it is. Silence packs so well that there has to be an end to it.
std::int64_t countSamples(SoundReader& reader) {
    // The limit counts the values of all channels: in stereo, 1 << 26 is 33,554,432 samples each,
    // about 12.7 minutes at 44,100 a second.
    constexpr std::int64_t block = 4096, most = 1 << 26;
    std::vector<float> samples(block * reader.channels());
    std::int64_t count = 0;
    while (count * reader.channels() < most) {
        std::int64_t read = reader.read(samples.data(), block);
        if (read <= 0) break;
        count += read;
    }
    return count;
}

}  // namespace

Ref<SoundClip> SoundClip::load(const std::string& name, Bytes file) {
    if (amr::isOne(file)) file = amr::toWav(file);
    auto shared = std::make_shared<const Bytes>(std::move(file));
    SoundReader reader(shared);
    if (!reader.isOpen() || reader.channels() > mostChannels) return nullptr;
    if (reader.sampleRate() < lowestRate || reader.sampleRate() > highestRate) return nullptr;
    std::int64_t samples = reader.knowsItsLength() ? reader.samples() : countSamples(reader);
    // A loaded clip thus has a length above zero, on which the fmod in SoundSource::onUpdate
    // relies.
    if (samples <= 0) return nullptr;
    Ref<SoundClip> clip = create<SoundClip>();
    clip->setName(name);
    clip->file_ = std::move(shared);
    clip->samples_ = samples;
    clip->sampleRate_ = reader.sampleRate();
    clip->channels_ = reader.channels();
    return clip;
}

void SoundClip::describe(ClassOf<SoundClip>& it) {
    it.extends<Asset>();
    it.abstract();
    it.property("length", &SoundClip::length);
    it.property("frequency", &SoundClip::sampleRate);
    it.property("samples", &SoundClip::samples);
    it.property("channels", &SoundClip::channels);
}
DORVO_CLASS(SoundClip);

}  // namespace dorvo
