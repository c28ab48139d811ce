/*
 * Leads the height of a rectangle through whole numbers, leaving its width alone.
 */
#include "effects/tweeners/TweenHeight.h"

namespace dorvo {

Ref<TweenHeight> TweenHeight::Begin(const Ref<SceneObject>& object, float duration, std::int32_t height) {
    // Comes before a tweener is begun on the object.
    require<RectTransform>(object, "TweenHeight Begin panel RectTransform is null!!!");
    return leadTo(UITweener::Begin<TweenHeight>(object, duration), height);
}

std::int32_t TweenHeight::value() { return Value(rectTransform()->rect().height).int32(); }
// Reading takes the height of the rectangle itself, writing goes to its size delta; the present x
// is written back unchanged.
void TweenHeight::setValue(std::int32_t height) { setSizeDelta(Vector2(getSizeDelta().x, height)); }

void TweenHeight::describe(ClassOf<TweenHeight>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenHeight::from);
    it.field("to", &TweenHeight::to);
    it.property("value", &TweenHeight::value, &TweenHeight::setValue);
}
DORVO_CLASS(TweenHeight);

}  // namespace dorvo
