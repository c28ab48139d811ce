/*
 * Hands a `TweenWidth` the x of both ends as whole numbers, and the delay; `DrivingTween` adds the
 * duration and starts it.
 */
#include "effects/tweens/DorvoTweenWidth.h"

namespace dorvo {

void DorvoTweenWidth::setUp(TweenWidth& tweener) {
    tweener.from = Value(fromPos().x).int32();
    tweener.to = Value(toPos().x).int32();
    tweener.delay = delay;
}

void DorvoTweenWidth::describe(ClassOf<DorvoTweenWidth>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
}
DORVO_CLASS(DorvoTweenWidth);

}  // namespace dorvo
