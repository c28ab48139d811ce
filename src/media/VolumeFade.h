#pragma once
namespace dorvo {

class SoundSource;

/// Leads a source's volume to a target, by the same step each frame. Target and step have four decimals.
class VolumeFade {
public:
    /// A target of 0 only ends the fade that runs, and what is silent isn't faded in.
    void start(const SoundSource& source, float volume, float seconds);
    void step(SoundSource& source);
    void cancel() { fadeInVol = 0; }

private:
    float fadeInVol = 0;  // 0: no fade runs
    float fadeStep = 0;
};

}  // namespace dorvo
