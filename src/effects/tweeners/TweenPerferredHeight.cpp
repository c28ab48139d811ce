/*
 * Leads the preferred height of a layout element through whole numbers. It changes what the
 * element asks for and does not set the rectangle's size itself.
 */
#include "effects/tweeners/TweenPerferredHeight.h"

#include "engine/ui/layout/LayoutElement.h"

namespace dorvo {

Ref<TweenPerferredHeight> TweenPerferredHeight::Begin(const Ref<SceneObject>& object, float duration,
                                                      std::int32_t height) {
    // The element is required before a tweener is begun on the object.
    require<LayoutElement>(object, "TweenHeight Begin panel RectTransform is null!!!");
    return leadTo(UITweener::Begin<TweenPerferredHeight>(object, duration), height);
}

// Axis 1 is the height, here and in the setter; both must name the same axis, or the tween would
// start from the wrong size.
std::int32_t TweenPerferredHeight::value() { return Value(holder<LayoutElement>().wantedSize(1).preferred).int32(); }
void TweenPerferredHeight::setValue(std::int32_t height) {
    holder<LayoutElement>().setPreferredSize(1, static_cast<float>(height));
}

void TweenPerferredHeight::describe(ClassOf<TweenPerferredHeight>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenPerferredHeight::from);
    it.field("to", &TweenPerferredHeight::to);
    it.property("value", &TweenPerferredHeight::value, &TweenPerferredHeight::setValue);
}
DORVO_CLASS(TweenPerferredHeight);

}  // namespace dorvo
