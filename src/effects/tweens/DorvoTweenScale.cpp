/*
 * Hands a `TweenScale` both ends as whole vectors, so each axis can scale differently, and the
 * delay.
 */
#include "effects/tweens/DorvoTweenScale.h"

namespace dorvo {

void DorvoTweenScale::setUp(TweenScale& tweener) {
    tweener.from = fromPos();
    tweener.to = toPos();
    tweener.delay = delay;
}

void DorvoTweenScale::describe(ClassOf<DorvoTweenScale>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
}
DORVO_CLASS(DorvoTweenScale);

}  // namespace dorvo
