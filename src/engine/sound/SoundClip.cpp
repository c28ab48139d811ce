#include "engine/sound/SoundClip.h"

#include "engine/object/ClassOf.h"
#include "engine/sound/SoundReader.h"

namespace dorvo {

Ref<SoundClip> SoundClip::load(const std::string& name, Bytes file) {
    auto shared = std::make_shared<const Bytes>(std::move(file));
    SoundReader reader(shared);
    if (!reader.isOpen() || reader.samples() <= 0 || reader.sampleRate() <= 0) return nullptr;
    Ref<SoundClip> clip = create<SoundClip>();
    clip->setName(name);
    clip->file_ = std::move(shared);
    clip->samples_ = reader.samples();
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
