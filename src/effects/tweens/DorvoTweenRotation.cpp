/*
 * Hands both ends and the delay to a `TweenRotation` that `DrivingTween` runs.
 */
#include "effects/tweens/DorvoTweenRotation.h"

namespace dorvo {

void DorvoTweenRotation::setUp(TweenRotation& tweener) {
    tweener.from = fromPos();
    tweener.to = toPos();
    tweener.delay = delay;
}

void DorvoTweenRotation::play() {
    // `DrivingTween` lets a missing target pass only for `Kind::move`; with `showing` it would go
    // on to look for a tweener on it.
    if (target) DrivingTween::play();
}

void DorvoTweenRotation::setUnscaledTime() {
    DrivingTween::setUnscaledTime();
    if (posTween) posTween->ignoreTimeScale = false;
}

void DorvoTweenRotation::describe(ClassOf<DorvoTweenRotation>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
}
DORVO_CLASS(DorvoTweenRotation);

}  // namespace dorvo
