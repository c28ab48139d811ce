/*
 * Keeps the state and position of one clip being played, and steers the voice that makes it heard.
 * The setters change the source's own fields and pass them on through tellVoice. onUpdate moves
 * time_ on once a frame, from the voice or, without one or under a stepped clock, by the real time
 * passed. A jump to another position means a new voice, since a voice gets its start when it is
 * made. The analyser reads the clip at time_ and needs no voice.
 */
#include "engine/sound/SoundSource.h"

#include <algorithm>
#include <cmath>

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/sound/SoundAnalyser.h"
#include "engine/sound/SoundMixer.h"
#include "engine/sound/SoundVoice.h"
#include "engine/time/Clock.h"

namespace dorvo {

void SoundSource::setClip(const Ref<SoundClip>& clip) {
    // Setting the same clip again doesn't interrupt it.
    if (clip.behind() == clip_.behind()) return;
    stop();
    clip_ = clip;
    analyser_ = nullptr;
}

void SoundSource::play(double delay) {
    if (!clip_ || !isRunning()) return;
    delay_ = finite(delay, "delay");
    endVoice();
    // A second play while playing starts from 0, but one after pause or setTime goes on from
    // time_.
    if (time_ >= clip_->length() || (isPlaying() && !wasPlaced_)) time_ = 0;
    state_ = State::playing;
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
    time_ = std::clamp(finite(seconds, "time"), 0.0, clip_ ? clip_->length() : 0.0);
    wasPlaced_ = true;
    // During a delay there is no voice yet; startVoice picks up the new time_ when the delay is
    // over.
    if (!voice_ || !clip_ || state_ == State::stopped) return;
    endVoice();
    startVoice();
}
void SoundSource::setVolume(float volume) {
    volume_ = std::clamp(finite(volume, "volume"), 0.0f, 1.0f);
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
    if (!SoundMixer::isOpen()) return;
    voice_ = std::make_shared<SoundVoice>(*clip_, time_);
    // Comes before the mixer gets the voice, so that its first samples already follow volume, loop
    // and pause.
    tellVoice();
    SoundMixer::play(voice_);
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
    // Something may have called play already, and a second call would begin the clip again.
    if (playsOnCreate_ && state_ == State::stopped) play();
}

void SoundSource::onUpdate() {
    // The frame of the play call doesn't count, or time_ would start a whole frame ahead.
    if (state_ != State::playing || startFrame_ == Clock::frame()) return;
    if (!clip_) return stop();  // it was destroyed
    double passed = Clock::realDelta();
    if (delay_ > 0) {
        delay_ -= passed;
        if (delay_ > 0) return;
        // What the frame has beyond the delay goes to the clip: with 0.02 s left and a frame of
        // 0.03 s, passed becomes 0.01.
        passed = -delay_;
        startVoice();
    }
    wasPlaced_ = false;
    if (voice_ && !Clock::isStepped()) {
        time_ = voice_->position();
        if (voice_->hasEnded()) finish();
        return;
    }
    time_ += passed;
    // At 2.01 s in a clip of 2 s, a loop goes on from 0.01; otherwise the clip finishes.
    if (loops_)
        time_ = std::fmod(time_, clip_->length());
    else if (time_ >= clip_->length())
        finish();
}

/// A voice that lags behind a stepped clock plays to its end, and stays within reach of `stop` and the volume.
void SoundSource::finish() {
    state_ = State::stopped;
    time_ = 0;
}

// Rounded, since a sample number turned into seconds and back can land just below itself.
std::int64_t SoundSource::sample() const { return clip_ ? std::llround(time_ * clip_->sampleRate()) : 0; }

SoundAnalyser* SoundSource::analyser() {
    if (!isPlaying() || delay_ > 0 || !clip_) return nullptr;
    // Kept between calls, so that its unpacked samples serve the next frame too; setClip drops it,
    // as it reads the old clip's file.
    if (!analyser_) analyser_ = std::make_shared<SoundAnalyser>(*clip_);
    return analyser_.get();
}
void SoundSource::outputData(std::span<float> samples, int channel) {
    if (SoundAnalyser* heard = analyser())
        heard->samples(sample(), channel, samples);
    else
        std::ranges::fill(samples, 0.0f);
}
void SoundSource::spectrumData(std::span<float> bins, int channel) {
    if (SoundAnalyser* heard = analyser())
        heard->spectrum(sample(), channel, bins);
    else
        std::ranges::fill(bins, 0.0f);
}

void SoundSource::describe(ClassOf<SoundSource>& it) {
    it.extends<Component>();
    it.field("clip", &SoundSource::clip, &SoundSource::setClip);
    it.field("volume", &SoundSource::volume, &SoundSource::setVolume);
    it.field("mute", &SoundSource::isMuted, &SoundSource::setMuted);
    it.field("loop", &SoundSource::loops, &SoundSource::setLoops);
    it.field("playOnCreate", &SoundSource::playsOnCreate, &SoundSource::setPlaysOnCreate);
    it.property("time", &SoundSource::time, &SoundSource::setTime);
    it.property(
        "timeSamples", &SoundSource::sample, +[](SoundSource& self, std::int64_t sample) {
            if (self.clip_) self.setTime(static_cast<double>(sample) / self.clip_->sampleRate());
        });
    it.property("isPlaying", &SoundSource::isPlaying);
    // The lambda is needed because a pointer to play doesn't carry its default delay.
    it.operation("Play", +[](SoundSource& self) { self.play(); });
    it.operation("PlayDelayed", &SoundSource::play);
    it.operation("Stop", &SoundSource::stop);
    it.operation("Pause", &SoundSource::pause);
    it.operation("UnPause", &SoundSource::resume);
}
DORVO_CLASS(SoundSource);

}  // namespace dorvo
