/*
 * Hands a `TweenHeight` the x of both ends as whole numbers, and the delay; `DrivingTween` adds
 * the duration and starts it.
 */
#include "effects/tweens/DorvoTweenHeight.h"

namespace dorvo {

void DorvoTweenHeight::setUp(TweenHeight& tweener) {
    tweener.from = Value(fromPos().x).int32();
    tweener.to = Value(toPos().x).int32();
    tweener.delay = delay;
}

void DorvoTweenHeight::describe(ClassOf<DorvoTweenHeight>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
}
DORVO_CLASS(DorvoTweenHeight);

}  // namespace dorvo
