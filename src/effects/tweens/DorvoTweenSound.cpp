/*
 * Leads a sound's volume by counted frames: `play` finds the sound and sets the first value, and
 * the inherited `step` brings the others.
 */
#include "effects/tweens/DorvoTweenSound.h"

#include "media/DorvoSound.h"

namespace dorvo {

void DorvoTweenSound::play() {
    DorvoTweenBase::play();
    sound = target->get<DorvoSound>();
    if (!sound) return LogWarning("DorvoTweenSound not find DorvoSound");
    target->setActive(true);
    setVolume(fromPos().x);
    startStepping();
}

void DorvoTweenSound::setVolume(float volume) {
    // Without an `audioSc` the value is dropped but the frames still count, so the volume joins in
    // where the run has got to.
    if (sound && sound->audioSc) sound->setVolume(volume);
}

void DorvoTweenSound::describe(ClassOf<DorvoTweenSound>& it) {
    it.extends<SteppedTween>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("setPassTime", &DorvoTweenSound::setPassTime);
    it.holds(&DorvoTweenSound::sound);
}
DORVO_CLASS(DorvoTweenSound);

}  // namespace dorvo
