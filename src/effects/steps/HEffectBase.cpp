/*
 * Runs the life of a step: it waits, calls `_Run` every frame and finally deactivates the object.
 * `onStart` lets `prepare` finish before it allows `undo`, so a `Restore` that comes earlier only
 * resets the timer and `_hasRun`.
 */
#include "effects/steps/HEffectBase.h"

#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {

float HEffectBase::FrameTime() { return static_cast<float>(Clock::delta()); }

void HEffectBase::onStart() {
    prepare();
    isPrepared_ = true;
}

void HEffectBase::onUpdate() {
    if (_isPause) return;
    _timer += FrameTime();
    if (_timer < delay) return;
    // With a delay of 1 and a duration of 2 it runs from second 1 until just before 3. A duration
    // of 0 deactivates the object without a single run.
    if (duration >= 0 && _timer >= delay + duration) return sceneObject().setActive(false);
    _hasRun = true;
    _Run(_timer - delay, FrameTime());
}

Color HEffectBase::mix(Color color, const Color& other, const std::vector<bool>& which) {
    constexpr float Color::* channels[] = {&Color::r, &Color::g, &Color::b, &Color::a};
    // If `which` has fewer than four entries, the remaining channels keep their value from
    // `color`.
    for (std::size_t i = 0; i < 4 && i < which.size(); ++i)
        if (which[i]) color.*channels[i] = other.*channels[i];
    return color;
}

void HEffectBase::Restore() {
    _timer = 0;
    _hasRun = false;
    if (isPrepared_) undo();
}

void HEffectBase::describe(ClassOf<HEffectBase>& it) {
    it.extends<Component>();
    it.field("delay", &HEffectBase::delay);
    it.field("duration", &HEffectBase::duration);
    it.property("RunTime", &HEffectBase::RunTime);
    it.operation("Restore", &HEffectBase::Restore);
    it.operation("Pause", &HEffectBase::Pause);
    it.operation("Resume", &HEffectBase::Resume);
}
DORVO_CLASS(HEffectBase);

}  // namespace dorvo
