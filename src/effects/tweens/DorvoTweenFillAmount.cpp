#include "effects/tweens/DorvoTweenFillAmount.h"

#include "ui/DorvoComponent.h"

namespace dorvo {

void DorvoTweenFillAmount::play() {
    if (!beginRun() || !target) return;
    image_ = nullptr;
    for (const Ref<DorvoComponent>& widget : target->getAll<DorvoComponent>())
        if (!image_ && widget->fillAmount() >= 0) image_ = widget;
    if (!image_) return LogWarning("DorvoTweenFillAmount not find uisprite");
    target->setActive(true);
    fill(fromPos().x);
    startStepping();
}

void DorvoTweenFillAmount::fill(float amount) {
    if (image_) image_->setFillAmount(amount);
}

void DorvoTweenFillAmount::describe(ClassOf<DorvoTweenFillAmount>& it) {
    it.extends<SteppedTween>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("setPassTime", &DorvoTweenFillAmount::setPassTime);
    it.holds(&DorvoTweenFillAmount::image_);
}
DORVO_CLASS(DorvoTweenFillAmount);

}  // namespace dorvo
