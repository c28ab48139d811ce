#include "effects/tweeners/TweenImageFillAmount.h"

#include "engine/ui/Image.h"

namespace dorvo {

Ref<TweenImageFillAmount> TweenImageFillAmount::Begin(const Ref<SceneObject>& object, float duration, float amount) {
    return leadTo(UITweener::Begin<TweenImageFillAmount>(object, duration), amount);
}

float TweenImageFillAmount::value() { return holder(image_).fillAmount(); }
void TweenImageFillAmount::setValue(float amount) { holder(image_).setFillAmount(amount); }

void TweenImageFillAmount::describe(ClassOf<TweenImageFillAmount>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenImageFillAmount::from);
    it.field("to", &TweenImageFillAmount::to);
    it.property("value", &TweenImageFillAmount::value, &TweenImageFillAmount::setValue);
    it.holds(&TweenImageFillAmount::image_);
}
DORVO_CLASS(TweenImageFillAmount);

}  // namespace dorvo
