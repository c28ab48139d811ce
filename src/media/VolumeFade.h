#pragma once
namespace dorvo {

class SoundSource;

/// Leads a source's volume to a target, by the same step each frame. Target and step have four decimals.
class VolumeFade {
public:
    /// A target of 0 only ends the fade that runs, and what is silent isn't faded in.
    void start(const SoundSource& source, float volume, float seconds);
    void step(SoundSource& source);
    void cancel() { target_ = 0; }

private:
    float target_ = 0;  // 0: no fade runs
    float step_ = 0;
};

}  // namespace dorvo
