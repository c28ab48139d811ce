/*
 * Moves a rectangle in three dimensions by its anchored position, leaving the course from start to
 * target to its base.
 */
#include "effects/tweeners/TweenRectTransform.h"

namespace dorvo {

Ref<TweenRectTransform> TweenRectTransform::Begin(const Ref<SceneObject>& object, float duration, Vector3 position) {
    return leadTo(UITweener::Begin<TweenRectTransform>(object, duration), position);
}

Vector3 TweenRectTransform::value() { return rectTransform()->anchoredPosition3D(); }
// Reading and writing use the same measure, so a value that has been read can serve as a start or
// a target.
void TweenRectTransform::setValue(Vector3 position) { rectTransform()->setAnchoredPosition3D(position); }

void TweenRectTransform::describe(ClassOf<TweenRectTransform>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenRectTransform::from);
    it.field("to", &TweenRectTransform::to);
    it.property("value", &TweenRectTransform::value, &TweenRectTransform::setValue);
}
DORVO_CLASS(TweenRectTransform);

}  // namespace dorvo
