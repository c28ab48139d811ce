/*
 * Moves a rectangle along a quadratic Bezier curve. Begin takes the present position as the start,
 * and each update computes the point for its factor from the three positions alone.
 */
#include "effects/tweeners/TweenBezier2D.h"

namespace dorvo {

Ref<TweenBezier2D> TweenBezier2D::Begin(const Ref<SceneObject>& object, float duration, Vector2 _toPos,
                                        Vector2 _ctrlPos) {
    Ref<TweenBezier2D> tweener = UITweener::Begin<TweenBezier2D>(object, duration);
    if (!tweener) return nullptr;
    tweener->SetStartToCurrentValue();
    tweener->ctrlPos = _ctrlPos;
    tweener->toPos = _toPos;
    // Last, when the start, the bend and the target are all set.
    tweener->jumpIfInstant();
    return tweener;
}

void TweenBezier2D::OnUpdate(float factor, bool) {
    float rest = 1 - factor;
    // Halfway, the weights are 0.25, 0.5 and 0.25: from (0, 0) by (50, 100) to (100, 0) gives (50,
    // 50).
    setValue(rest * rest * fromPos + 2 * rest * factor * ctrlPos + factor * factor * toPos);
}

void TweenBezier2D::describe(ClassOf<TweenBezier2D>& it) {
    it.extends<UITweener>();
    it.field("fromPos", &TweenBezier2D::fromPos);
    it.field("ctrlPos", &TweenBezier2D::ctrlPos);
    it.field("toPos", &TweenBezier2D::toPos);
    it.property("value", &TweenBezier2D::value, &TweenBezier2D::setValue);
}
DORVO_CLASS(TweenBezier2D);

}  // namespace dorvo
