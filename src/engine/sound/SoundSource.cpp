#include "engine/sound/SoundSource.h"

#include <algorithm>
#include <cmath>

#include "engine/object/ClassOf.h"
#include "engine/time/Clock.h"

namespace dorvo {

void SoundSource::setClip(const Ref<SoundClip>& clip) {
    if (clip.behind() == clip_.behind()) return;
    stop();
    clip_ = clip;
}

void SoundSource::play(double delay) {
    if (!clip_ || !isRunning()) return;
    endVoice();
    if (time_ >= clip_->length()) time_ = 0;
    state_ = State::playing;
    delay_ = delay;
    startFrame_ = Clock::frame();
    if (delay_ <= 0) startVoice();
}

void SoundSource::stop() {
    endVoice();
    state_ = State::stopped;
    time_ = 0;
}

void SoundSource::pause() {
    if (state_ != State::playing) return;
    state_ = State::paused;
    tellVoice();
}
void SoundSource::resume() {
    if (state_ != State::paused) return;
    state_ = State::playing;
    tellVoice();
}

void SoundSource::setTime(double seconds) {
    time_ = std::clamp(seconds, 0.0, clip_ ? clip_->length() : 0.0);
    if (!voice_) return;
    endVoice();
    startVoice();
}
void SoundSource::setVolume(float volume) {
    volume_ = std::clamp(volume, 0.0f, 1.0f);
    tellVoice();
}
void SoundSource::setMuted(bool muted) {
    muted_ = muted;
    tellVoice();
}
void SoundSource::setLoops(bool loops) {
    loops_ = loops;
    tellVoice();
}

void SoundSource::startVoice() {
    voice_ = SoundMixer::start(*clip_, time_);
    tellVoice();
}
void SoundSource::endVoice() {
    if (voice_) voice_->isStopped = true;
    voice_ = nullptr;
}
void SoundSource::tellVoice() {
    if (!voice_) return;
    voice_->volume = muted_ ? 0 : volume_;
    voice_->loops = loops_;
    voice_->isPaused = state_ == State::paused;
}

void SoundSource::onStart() {
    if (playsOnCreate_ && state_ == State::stopped) play();
}

void SoundSource::onUpdate() {
    if (state_ != State::playing || startFrame_ == Clock::frame()) return;
    if (!clip_) return stop();  // it was destroyed
    double passed = Clock::realDelta();
    if (delay_ > 0) {
        delay_ -= passed;
        if (delay_ > 0) return;
        passed = -delay_;
        startVoice();
    }
    time_ += passed;
    if (time_ < clip_->length()) return;
    if (loops_) {
        time_ = std::fmod(time_, clip_->length());
    } else {
        voice_ = nullptr;  // the device is a little behind: it plays to its end
        state_ = State::stopped;
        time_ = 0;
    }
}

void SoundSource::describe(ClassOf<SoundSource>& it) {
    it.extends<Component>();
    it.field("clip", &SoundSource::clip, &SoundSource::setClip);
    it.field("volume", &SoundSource::volume, &SoundSource::setVolume);
    it.field("mute", &SoundSource::isMuted, &SoundSource::setMuted);
    it.field("loop", &SoundSource::loops, &SoundSource::setLoops);
    it.field("playOnCreate", &SoundSource::playsOnCreate, &SoundSource::setPlaysOnCreate);
    it.property("time", &SoundSource::time, &SoundSource::setTime);
    it.property("timeSamples",
                +[](SoundSource& self) { return self.clip_ ? std::llround(self.time_ * self.clip_->sampleRate()) : 0LL; },
                +[](SoundSource& self, std::int64_t sample) {
                    if (self.clip_) self.setTime(static_cast<double>(sample) / self.clip_->sampleRate());
                });
    it.property("isPlaying", &SoundSource::isPlaying);
    it.operation("Play", +[](SoundSource& self) { self.play(); });
    it.operation("PlayDelayed", &SoundSource::play);
    it.operation("Stop", &SoundSource::stop);
    it.operation("Pause", &SoundSource::pause);
    it.operation("UnPause", &SoundSource::resume);
}
DORVO_CLASS(SoundSource);

}  // namespace dorvo
