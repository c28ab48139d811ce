#pragma once
#include "effects/tweens/SteppedTween.h"

namespace dorvo {

class DorvoSound;

/// Leads the volume of the sound on its target between the x of its ends.
class DorvoTweenSound : public SteppedTween {
public:
    static void describe(ClassOf<DorvoTweenSound>& it);
    DorvoTweenSound(const Ref<SceneObject>& target, float duration) : SteppedTween(target, duration) {}

    /// Also while it isn't enabled.
    void play() override;

protected:
    void showFrame() override { setVolume(valueNow()); }
    void showEnd() override { setVolume(toPos().x); }

private:
    void setVolume(float volume);

    Ref<DorvoSound> sound;
};

}  // namespace dorvo
