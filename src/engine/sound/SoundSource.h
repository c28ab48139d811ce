#pragma once
#include <memory>
#include <span>

#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"

namespace dorvo {

class SoundAnalyser;
class SoundVoice;

/// Plays a clip. Its position is that of what is heard. Without a sound device, and under a stepped clock, it follows
/// the frames' real time instead, so clips end alike.
class SoundSource : public Component {
public:
    static void describe(ClassOf<SoundSource>& it);

    const Ref<SoundClip>& clip() const { return clip_; }
    /// Another clip stops the one that plays.
    void setClip(const Ref<SoundClip>& clip);

    /// From `time` on, after some seconds. What still plays begins again, unless `time` has just been set. A disabled
    /// source doesn't play.
    void play(double delay = 0);
    void stop();
    void pause();
    void resume();
    bool isPlaying() const { return state_ == State::playing; }

    /// The position in the clip in seconds. It can be set while nothing plays.
    double time() const { return time_; }
    void setTime(double seconds);
    /// The same in samples.
    std::int64_t sample() const;
    float volume() const { return volume_; }
    void setVolume(float volume);
    bool isMuted() const { return muted_; }
    void setMuted(bool muted);
    bool loops() const { return loops_; }
    void setLoops(bool loops);
    /// Whether it starts by itself, once, when it is first enabled. A new one doesn't.
    bool playsOnCreate() const { return playsOnCreate_; }
    void setPlaysOnCreate(bool plays) { playsOnCreate_ = plays; }

    /// The samples of a channel of the clip from `time` on, whatever the volume; silence while it doesn't play.
    void outputData(std::span<float> samples, int channel = 0);
    /// Their magnitudes by frequency, as `SoundAnalyser::spectrum` has them.
    void spectrumData(std::span<float> bins, int channel = 0);

    void onStart() override;
    void onUpdate() override;
    void onDisabled() override { stop(); }

private:
    enum class State { stopped, playing, paused };
    void startVoice();
    void endVoice();
    void tellVoice();
    void finish();
    /// None while nothing is heard.
    SoundAnalyser* analyser();

    Ref<SoundClip> clip_;
    std::shared_ptr<SoundVoice> voice_;
    std::shared_ptr<SoundAnalyser> analyser_;
    State state_ = State::stopped;
    double time_ = 0, delay_ = 0;
    std::int64_t startFrame_ = 0;  // in which it has not got on yet
    float volume_ = 1;
    bool wasPlaced_ = false;  // `time` was set, and hasn't moved on since
    bool muted_ = false, loops_ = false, playsOnCreate_ = false;
};

}  // namespace dorvo
