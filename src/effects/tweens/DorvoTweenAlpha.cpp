/*
 * Reads the x of its two ends as alpha values and hands them, with the delay, to the TweenAlpha
 * that it drives. setAlphaValue writes through the same tweener, and does nothing without one.
 */
#include "effects/tweens/DorvoTweenAlpha.h"

namespace dorvo {

void DorvoTweenAlpha::setUp(TweenAlpha& tweener) {
    tweener.from = fromPos().x;
    tweener.to = toPos().x;
    tweener.delay = delay;
}

void DorvoTweenAlpha::setAlphaValue(float alpha) {
    if (!posTween) return;
    posTween->setValue(alpha);
    if (alpha == 1) posTween->setEnabled(false);
}

void DorvoTweenAlpha::describe(ClassOf<DorvoTweenAlpha>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
    it.operation("setAlphaValue", &DorvoTweenAlpha::setAlphaValue);
}
DORVO_CLASS(DorvoTweenAlpha);

}  // namespace dorvo
