#include "effects/tweens/DorvoTweenSound.h"

#include "media/DorvoSound.h"

namespace dorvo {

void DorvoTweenSound::play() {
    DorvoTweenBase::play();
    sound_ = target->get<DorvoSound>();
    if (!sound_) return LogWarning("DorvoTweenSound not find DorvoSound");
    target->setActive(true);
    setVolume(fromPos().x);
    startStepping();
}

void DorvoTweenSound::setVolume(float volume) {
    if (sound_ && sound_->audioSc) sound_->setVolume(volume);
}

void DorvoTweenSound::describe(ClassOf<DorvoTweenSound>& it) {
    it.extends<SteppedTween>();
    it.operation("setPassTime", &DorvoTweenSound::setPassTime);
    it.holds(&DorvoTweenSound::sound_);
}
DORVO_CLASS(DorvoTweenSound);

}  // namespace dorvo
