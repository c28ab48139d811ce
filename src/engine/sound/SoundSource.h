#pragma once
#include <memory>

#include "engine/scene/Component.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundMixer.h"

namespace dorvo {

/// Plays a clip. Its position follows the frames' real time, with and without a sound device, so clips end alike.
class SoundSource : public Component {
public:
    static void describe(ClassOf<SoundSource>& it);

    const Ref<SoundClip>& clip() const { return clip_; }
    /// Another clip stops the one that plays.
    void setClip(const Ref<SoundClip>& clip);

    /// From `time` on, after some seconds. A disabled source doesn't play.
    void play(double delay = 0);
    void stop();
    void pause();
    void resume();
    bool isPlaying() const { return state_ == State::playing; }

    /// The position in the clip in seconds. It can be set while nothing plays.
    double time() const { return time_; }
    void setTime(double seconds);
    float volume() const { return volume_; }
    void setVolume(float volume);
    bool isMuted() const { return muted_; }
    void setMuted(bool muted);
    bool loops() const { return loops_; }
    void setLoops(bool loops);
    /// Whether it starts by itself, once, when it is first enabled.
    bool playsOnCreate() const { return playsOnCreate_; }
    void setPlaysOnCreate(bool plays) { playsOnCreate_ = plays; }

    void onStart() override;
    void onUpdate() override;
    void onDisabled() override { stop(); }

private:
    enum class State { stopped, playing, paused };
    void startVoice();
    void endVoice();
    void tellVoice();

    Ref<SoundClip> clip_;
    std::shared_ptr<SoundMixer::Voice> voice_;
    State state_ = State::stopped;
    double time_ = 0, delay_ = 0;
    std::int64_t startFrame_ = 0;  // in which it has not got on yet
    float volume_ = 1;
    bool muted_ = false, loops_ = false, playsOnCreate_ = true;
};

}  // namespace dorvo
