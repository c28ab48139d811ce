#include "effects/tweens/SteppedTween.h"

#include <cmath>
#include <utility>

#include "config/DorvoEngConfig.h"
#include "core/TimeManager.h"

namespace dorvo {

void SteppedTween::startStepping() {
    stopStepping();
    framesRun = 0;
    listener_ = addFrameListener(setFunction(this, &SteppedTween::onFrame));
    if (listener_ > 0) TimeManager::Instance()->getTimerData(listener_)->unscaledTime = unscaledTime;
}

void SteppedTween::stopStepping() {
    if (listener_ > 0) removeFrameListener(std::exchange(listener_, 0));
}

void SteppedTween::stop() {
    DorvoTweenBase::stop();
    stopStepping();
}

void SteppedTween::setUnscaledTime() {
    DorvoTweenBase::setUnscaledTime();
    if (listener_ > 0) TimeManager::Instance()->getTimerData(listener_)->unscaledTime = false;
}

void SteppedTween::setPassTime(std::int32_t seconds) {
    if (seconds > 0) framesRun = std::int64_t(seconds) * DorvoEngConfig::targetFrameRate;
}

float SteppedTween::framesInAll() const { return duration * static_cast<float>(DorvoEngConfig::targetFrameRate); }

float SteppedTween::valueNow() {
    return std::lerp(fromPos().x, toPos().x, static_cast<float>(framesRun) / framesInAll());
}

void SteppedTween::step() {
    if (framesInAll() <= static_cast<float>(++framesRun))
        onFinishHandle();
    else
        showFrame();
}

void SteppedTween::onFinishHandle() {
    stopStepping();
    showEnd();
    DorvoTweenBase::onFinishHandle();
}

void SteppedTween::describe(ClassOf<SteppedTween>& it) { it.extends<DorvoTweenBase>(); }
DORVO_CLASS(SteppedTween);

}  // namespace dorvo
