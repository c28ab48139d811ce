/*
 * Times and plays one sound for its effect, which calls `check` from its updates. The first check
 * on an active object notes the start; once the delay is over the sound plays or, if sounds are
 * off, is silenced, and either way it is marked so that it doesn't come due again. `stop` clears
 * the marks and restores the volume for the next showing.
 */
#include "effects/EffectSound.h"

#include "effects/EffectInfoEditor.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "resources/ResTempData.h"

namespace dorvo {

EffectSound::EffectSound() : resData(create<ResTempData>()) {}

float EffectSound::volume() const { return audioSc->volume(); }
void EffectSound::setVolume(float volume) { audioSc->setVolume(volume); }

void EffectSound::fadeInOut(float volume, float seconds) {
    if (audioSc) fade_.start(*audioSc, volume, seconds);
}

void EffectSound::check(float pausedTime) {
    if (!effect) return;
    if (played && audioSc && effect->soundEnabled) fade_.step(*audioSc);
    if (checkedd || !effect->sceneObject().isActive()) return;
    auto now = static_cast<float>(Clock::time());
    if (startTime == 0) startTime = now;
    // With a `time` of 2, a first check at 10 and a pause of 3, it starts once the clock is past
    // 15.
    if (time <= 0 || !audioSc || time >= now - startTime - pausedTime) return;
    checkedd = true;
    played = effect->soundEnabled;
    if (!played) return silence();
    // Kept once, so a volume that a fade has changed can't replace it at a later play.
    if (resData->volume <= 0) resData->volume = volume();
    audioSc->setEnabled(true);
    audioSc->play();
    effect->dispachStartPlay(*this);
}

void EffectSound::stop() {
    startTime = 0;
    played = checkedd = false;
    if (!audioSc) return;
    if (resData && resData->volume > 0) setVolume(resData->volume);
    silence();
}

void EffectSound::silence() {
    audioSc->setEnabled(false);
    audioSc->stop();
    if (effect && audioSc->owner()) effect->dispachStopPlay(audioSc->owner()->name());
}

void EffectSound::describe(ClassOf<EffectSound>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("check", &EffectSound::check);
    it.operation("stop", &EffectSound::stop);
    it.operation("fadeInOut", &EffectSound::fadeInOut);
    it.property("time", &EffectSound::time);
    it.property("audioSc", &EffectSound::audioSc);
    it.property("startTime", &EffectSound::startTime);
    it.property("stoped", &EffectSound::stoped);
    it.property("played", &EffectSound::played);
    it.property("checkedd", &EffectSound::checkedd);
    it.property("effect", &EffectSound::effect);
    it.property("resData", &EffectSound::resData);
    it.property("volume", &EffectSound::volume, &EffectSound::setVolume);
}
DORVO_CLASS(EffectSound);

}  // namespace dorvo
