/*
 * Hands both ends as whole vectors, and the delay, to the `TweenRectTransform` that `DrivingTween`
 * finds or adds and then starts.
 */
#include "effects/tweens/DorvoTweenRectTransform.h"

namespace dorvo {

void DorvoTweenRectTransform::setUp(TweenRectTransform& tweener) {
    tweener.from = fromPos();
    tweener.to = toPos();
    tweener.delay = delay;
}

void DorvoTweenRectTransform::describe(ClassOf<DorvoTweenRectTransform>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
}
DORVO_CLASS(DorvoTweenRectTransform);

}  // namespace dorvo
