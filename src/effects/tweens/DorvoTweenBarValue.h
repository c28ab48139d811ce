#pragma once
#include "effects/tweens/SteppedTween.h"

namespace dorvo {

class DorvoProgressBar;

/// Moves the progress bar on its target, and sends "onProgressEvent" with each new value before the last.
class DorvoTweenBarValue : public SteppedTween {
public:
    static void describe(ClassOf<DorvoTweenBarValue>& it);
    DorvoTweenBarValue(const Ref<SceneObject>& target, float duration) : SteppedTween(target, duration) {}

    void play() override;

protected:
    void showFrame() override;
    void showEnd() override;

private:
    Ref<DorvoProgressBar> spr;  // the bar that it moves
};

}  // namespace dorvo
