/*
 * Hands a `TweenImageFillAmount` the x of both ends as they are, and the delay; `DrivingTween`
 * adds the duration and starts it.
 */
#include "effects/tweens/DorvoTweenImageFillAmount.h"

namespace dorvo {

void DorvoTweenImageFillAmount::setUp(TweenImageFillAmount& tweener) {
    tweener.from = fromPos().x;
    tweener.to = toPos().x;
    tweener.delay = delay;
}

void DorvoTweenImageFillAmount::describe(ClassOf<DorvoTweenImageFillAmount>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
}
DORVO_CLASS(DorvoTweenImageFillAmount);

}  // namespace dorvo
