/*
 * Moves a progress bar by an equal share in each frame. play() finds the bar and starts the
 * stepping, showFrame() adds a share and reports it, and showEnd() sets the exact end.
 */
#include "effects/tweens/DorvoTweenBarValue.h"

#include "ui/widgets/controls/DorvoProgressBar.h"

namespace dorvo {

void DorvoTweenBarValue::play() {
    if (!beginRun()) return;
    spr = target->get<DorvoProgressBar>();
    if (!spr) throw NullReference(target->name() + " has no progress bar");
    target->setActive(true);
    startStepping();
}

void DorvoTweenBarValue::showFrame() {
    if (!spr) return stop();
    // Adds to what the bar shows now: from 0 to 1 in 20 frames, each adds 0.05. Rounding errors
    // stay until showEnd() replaces the sum.
    spr->setValueWhileMoving(spr->value() + (toPos().x - fromPos().x) / framesInAll());
    if (haveEventListener("onProgressEvent")) dispatchEvent(create<DorvoEvent>("onProgressEvent", spr->value()));
}

void DorvoTweenBarValue::showEnd() {
    if (spr) spr->setValueWhileMoving(toPos().x);
}

void DorvoTweenBarValue::describe(ClassOf<DorvoTweenBarValue>& it) {
    it.extends<SteppedTween>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.holds(&DorvoTweenBarValue::spr);
}
DORVO_CLASS(DorvoTweenBarValue);

}  // namespace dorvo
