/*
 * Counts a text from one whole number to another. `play` floors both ends and spreads their
 * distance over the frames; `step` then adds that much each frame, held at the end. Once the end
 * or the last frame is reached, the next call finishes and shows the exact end.
 */
#include "effects/tweens/DorvoTweenNumber.h"

#include <algorithm>
#include <cmath>

#include "ui/widgets/DorvoText.h"

namespace dorvo {

void DorvoTweenNumber::play() {
    if (!beginRun()) return;
    text = target->get<DorvoText>();
    if (!text) throw NullReference(target->name() + " has no text widget");
    shown_ = Value(std::floor(fromPos().x)).int32();
    end_ = Value(std::floor(toPos().x)).int32();
    sep_frame = end_ - shown_;
    // The step stays zero, so `willFinish` says no and a queue passes on.
    if (sep_frame == 0) return;
    // From 0 to 100 in 30 frames the step is 3: frame 30 shows 90, and the next call 100. From 100
    // to 0 it is -4, which arrives after 25.
    if (framesInAll() >= 1) sep_frame = Value(std::floor(static_cast<double>(sep_frame) / framesInAll())).int64();
    // From 0 to 10 in 60 frames the step would floor to 0 and nothing would move; with 1 it
    // arrives early, after 10.
    if (sep_frame == 0) sep_frame = end_ > shown_ ? 1 : -1;
    startStepping();
}

void DorvoTweenNumber::step() {
    bool hasArrived = sep_frame > 0 ? shown_ >= end_ : shown_ <= end_;
    if (hasArrived || framesInAll() <= static_cast<float>(total_frame)) return onFinishHandle();
    ++total_frame;
    // A step down is rounded away from zero: the last one would show a number beyond the end.
    shown_ = sep_frame > 0 ? std::min(shown_ + sep_frame, end_) : std::max(shown_ + sep_frame, end_);
    showFrame();
}

void DorvoTweenNumber::showNumber(std::int64_t number) {
    if (text) text->setText(std::to_string(number));
}

void DorvoTweenNumber::describe(ClassOf<DorvoTweenNumber>& it) {
    it.extends<SteppedTween>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.holds(&DorvoTweenNumber::text);
}
DORVO_CLASS(DorvoTweenNumber);

}  // namespace dorvo
