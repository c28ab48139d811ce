/*
 * Passes its ends and control point, cut down to two dimensions, and the delay to the
 * TweenBezier2D that it drives.
 */
#include "effects/tweens/DorvoTweenBezier2D.h"

namespace dorvo {

void DorvoTweenBezier2D::setUp(TweenBezier2D& tweener) {
    tweener.fromPos = Vector2(fromPos());
    tweener.toPos = Vector2(toPos());
    tweener.delay = delay;
    tweener.ctrlPos = Vector2(ctrlPos);
}

void DorvoTweenBezier2D::describe(ClassOf<DorvoTweenBezier2D>& it) {
    it.extends<DorvoTweenBase>();
    describeDriving(it);
    it.property("ctrlPos", &DorvoTweenBezier2D::ctrlPos);
}
DORVO_CLASS(DorvoTweenBezier2D);

}  // namespace dorvo
