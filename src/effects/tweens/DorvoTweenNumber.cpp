#include "effects/tweens/DorvoTweenNumber.h"

#include <algorithm>
#include <cmath>

#include "ui/widgets/DorvoText.h"

namespace dorvo {

void DorvoTweenNumber::play() {
    if (!beginRun()) return;
    text_ = target->get<DorvoText>();
    if (!text_) throw NullReference(target->name() + " has no text widget");
    shown_ = Value(std::floor(fromPos().x)).int32();
    end_ = Value(std::floor(toPos().x)).int32();
    step_ = end_ - shown_;
    if (step_ == 0) return;
    if (framesInAll() >= 1) step_ = Value(std::floor(static_cast<double>(step_) / framesInAll())).int64();
    if (step_ == 0) step_ = end_ > shown_ ? 1 : -1;
    startStepping();
}

void DorvoTweenNumber::step() {
    bool hasArrived = step_ > 0 ? shown_ >= end_ : shown_ <= end_;
    if (hasArrived || framesInAll() <= static_cast<float>(framesRun)) return onFinishHandle();
    ++framesRun;
    // A step down is rounded away from zero: the last one would show a number beyond the end.
    shown_ = step_ > 0 ? std::min(shown_ + step_, end_) : std::max(shown_ + step_, end_);
    showFrame();
}

void DorvoTweenNumber::showNumber(std::int64_t number) {
    if (text_) text_->setText(std::to_string(number));
}

void DorvoTweenNumber::describe(ClassOf<DorvoTweenNumber>& it) {
    it.extends<SteppedTween>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.holds(&DorvoTweenNumber::text_);
}
DORVO_CLASS(DorvoTweenNumber);

}  // namespace dorvo
