#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "scene/models/ILipPlayer.h"

namespace dorvo {

class SkinnedMeshRenderer;
class SoundClip;
class SoundSource;

/// Moves a model's lips to a voiced line, by data that come with the line. It stands on the model's child "body", where
/// `DorvoSound` finds it. Each line of the data names the blend shape that the mouth has from that second on, and
/// perhaps how much of it; a time alone closes the mouth:
///
///     0.10 mouth_a
///     0.32 mouth_o 60
///     0.55
class LipPlayer : public Component, public ILipPlayer {
public:
    static void describe(ClassOf<LipPlayer>& it);

    /// Follows `audioSource` for as long as that has this clip; it neither starts nor stops it. `delay` shifts the
    /// data. Lines that can't be read are passed over, and a shape that the face lacks closes the mouth.
    void Play(const std::string& data, const Ref<SoundClip>& clip, float delay);
    /// Closes the mouth at once.
    void Stop();
    bool isSounding() const override;

    void onLateUpdate() override;
    void onDisabled() override { closeMouth(); }

    Ref<SoundSource> audioSource;
    Ref<SkinnedMeshRenderer> face;  // by default that of its own object

    static constexpr float usualThreshold = 0.008f;
    /// While a voice swings less than this, the mouth is closed whatever its data say.
    static inline float minThreshold = usualThreshold;

private:
    struct Key {
        float time;
        std::int32_t shape;  // -1 is none
        float weight;
    };
    void read(const std::string& data, float delay);
    /// None while the mouth is to be closed.
    const Key* currentKey();
    void closeMouth();

    Ref<SoundClip> clip_;
    std::vector<Key> keys_;             // by time
    std::vector<std::int32_t> shapes_;  // all that they name
};

}  // namespace dorvo
