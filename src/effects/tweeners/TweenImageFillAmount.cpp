/*
 * Leads an image's fill amount towards a target, reading and writing it on the image itself.
 */
#include "effects/tweeners/TweenImageFillAmount.h"

#include "engine/ui/Image.h"

namespace dorvo {

Ref<TweenImageFillAmount> TweenImageFillAmount::Begin(const Ref<SceneObject>& object, float duration, float amount) {
    // The image is required before a tweener is begun on the object.
    require<Image>(object, "TweenImageFillAmount Image is null!!!");
    return leadTo(UITweener::Begin<TweenImageFillAmount>(object, duration), amount);
}

float TweenImageFillAmount::value() { return holder<Image>().fillAmount(); }
// Passes the amount on as it comes; this class holds no copy of it.
void TweenImageFillAmount::setValue(float amount) { holder<Image>().setFillAmount(amount); }

void TweenImageFillAmount::describe(ClassOf<TweenImageFillAmount>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenImageFillAmount::from);
    it.field("to", &TweenImageFillAmount::to);
    it.property("value", &TweenImageFillAmount::value, &TweenImageFillAmount::setValue);
}
DORVO_CLASS(TweenImageFillAmount);

}  // namespace dorvo
