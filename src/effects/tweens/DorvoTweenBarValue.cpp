#include "effects/tweens/DorvoTweenBarValue.h"

namespace dorvo {

void DorvoTweenBarValue::play() {
    if (!beginRun()) return;
    bar_ = target->get<ITweenedBar>();
    if (!bar_) throw NullReference(target->name() + " has no progress bar");
    target->setActive(true);
    startStepping();
}

void DorvoTweenBarValue::showFrame() {
    if (!bar_) return stop();
    bar_->setTweenedValue(bar_->tweenedValue() + (toPos().x - fromPos().x) / framesInAll());
    if (haveEventListener("onProgressEvent"))
        dispatchEvent(create<DorvoEvent>("onProgressEvent", bar_->tweenedValue()));
}

void DorvoTweenBarValue::showEnd() {
    if (bar_) bar_->setTweenedValue(toPos().x);
}

void DorvoTweenBarValue::describe(ClassOf<DorvoTweenBarValue>& it) {
    it.extends<SteppedTween>();
    it.holds(&DorvoTweenBarValue::bar_);
}
DORVO_CLASS(DorvoTweenBarValue);

}  // namespace dorvo
