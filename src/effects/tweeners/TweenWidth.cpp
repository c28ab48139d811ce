/*
 * Reads the width from the object's rectangle and writes it through the size delta, while the
 * inherited blend rounds it to whole numbers.
 */
#include "effects/tweeners/TweenWidth.h"

namespace dorvo {

Ref<TweenWidth> TweenWidth::Begin(const Ref<SceneObject>& object, float duration, std::int32_t width) {
    // Checked before Begin, so that an object without a RectTransform fails here and gets no
    // tweener added.
    require<RectTransform>(object, "TweenWidth Begin panel RectTransform is null!!!");
    return leadTo(UITweener::Begin<TweenWidth>(object, duration), width);
}

std::int32_t TweenWidth::value() { return Value(rectTransform()->rect().width).int32(); }
// The height is read back and passed on unchanged.
void TweenWidth::setValue(std::int32_t width) { setSizeDelta(Vector2(width, getSizeDelta().y)); }

void TweenWidth::describe(ClassOf<TweenWidth>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenWidth::from);
    it.field("to", &TweenWidth::to);
    it.property("value", &TweenWidth::value, &TweenWidth::setValue);
}
DORVO_CLASS(TweenWidth);

}  // namespace dorvo
