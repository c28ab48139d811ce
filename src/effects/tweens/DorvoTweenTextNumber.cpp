/*
 * Hands a `TweenTextNumber` the text behind the number, the x of both ends as whole numbers, and
 * the delay; `DrivingTween` adds the duration and starts it.
 */
#include "effects/tweens/DorvoTweenTextNumber.h"

namespace dorvo {

void DorvoTweenTextNumber::setUp(TweenTextNumber& tweener) {
    tweener.endStr = endStr;
    tweener.setFrom(Value(fromPos().x).int32());
    tweener.to = Value(toPos().x).int32();
    tweener.delay = delay;
}

void DorvoTweenTextNumber::describe(ClassOf<DorvoTweenTextNumber>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
    it.property("endStr", &DorvoTweenTextNumber::endStr);
}
DORVO_CLASS(DorvoTweenTextNumber);

}  // namespace dorvo
