/*
 * Steps an image's fill from the x of one end to the x of the other, one value for each counted
 * frame, once `play` has found the widget.
 */
#include "effects/tweens/DorvoTweenFillAmount.h"

#include "ui/widgets/images/DorvoImage.h"

namespace dorvo {

void DorvoTweenFillAmount::play() {
    if (!beginRun() || !target) return;
    text = target->get<DorvoImage>();
    if (!text) return LogWarning("DorvoTweenFillAmount not find uisprite");
    target->setActive(true);
    // Set before the first step, or the image would show its old fill until a frame has been
    // counted.
    fill(fromPos().x);
    startStepping();
}

void DorvoTweenFillAmount::fill(float amount) {
    if (text) text->setFillAmount(amount);
}

void DorvoTweenFillAmount::describe(ClassOf<DorvoTweenFillAmount>& it) {
    it.extends<SteppedTween>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.operation("setPassTime", &DorvoTweenFillAmount::setPassTime);
    it.holds(&DorvoTweenFillAmount::text);
}
DORVO_CLASS(DorvoTweenFillAmount);

}  // namespace dorvo
