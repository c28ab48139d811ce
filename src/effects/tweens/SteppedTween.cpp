/*
 * Turns a count of frames into a value between two ends. `startStepping` adds a frame listener,
 * which calls `step` until the duration's worth of frames has run; `onFinishHandle` then removes
 * it, shows the end and lets the base class finish.
 */
#include "effects/tweens/SteppedTween.h"

#include <cmath>
#include <utility>

#include "config/DorvoEngConfig.h"
#include "core/TimeManager.h"

namespace dorvo {

void SteppedTween::startStepping() {
    // A second start would overwrite `frame_n` and leave the earlier listener counting as well.
    stopStepping();
    total_frame = 0;
    frame_n = addFrameListener(setFunction(this, &SteppedTween::onFrame));
    if (frame_n <= 0) return;
    timer_ = TimeManager::Instance()->getTimerData(frame_n);
    timer_->unscaledTime = unscaledTime;
}

void SteppedTween::stopStepping() {
    timer_ = nullptr;
    // The id is zeroed before the removal, so a repeated call does nothing.
    if (frame_n > 0) removeFrameListener(std::exchange(frame_n, 0));
}

void SteppedTween::stop() {
    DorvoTweenBase::stop();
    stopStepping();
}

void SteppedTween::setUnscaledTime() {
    DorvoTweenBase::setUnscaledTime();
    if (timer_) timer_->unscaledTime = false;
}

void SteppedTween::setPassTime(std::int32_t seconds) {
    // At 30 frames a second, 2 seconds set the count to 60; with a duration of 3 the next step
    // shows 61/90 of the way.
    if (seconds > 0) total_frame = std::int64_t(seconds) * DorvoEngConfig::targetFrameRate;
}

float SteppedTween::framesInAll() const { return duration * static_cast<float>(DorvoEngConfig::targetFrameRate); }

float SteppedTween::valueNow() {
    return std::lerp(fromPos().x, toPos().x, static_cast<float>(total_frame) / framesInAll());
}

void SteppedTween::step() {
    // A duration of zero finishes on the first step, before `valueNow` could divide by it.
    if (framesInAll() <= static_cast<float>(++total_frame))
        onFinishHandle();
    else
        showFrame();
}

void SteppedTween::onFinishHandle() {
    // Comes first because what follows may start another run, whose listener must stay.
    stopStepping();
    showEnd();
    DorvoTweenBase::onFinishHandle();
}

void SteppedTween::describe(ClassOf<SteppedTween>& it) {
    it.extends<DorvoTweenBase>();
    it.holds(&SteppedTween::timer_);
}
DORVO_CLASS(SteppedTween);

}  // namespace dorvo
