/*
 * Replays, pauses and ends a whole effect from its root. The parts are gathered once, at the
 * start. Each enabling after that restores the steps, clears the trails and sets the timer to
 * zero, and unpaused updates then add to the timer until the duration is reached.
 */
#include "effects/steps/HEffectReseter.h"

#include <utility>

#include "effects/steps/HEffectBase.h"
#include "engine/drawing/renderers/TrailRenderer.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void HEffectReseter::onStart() {
    parts_ = EffectParts(sceneObject());
    // A pause asked for before the start found no parts to stop, so it is passed on here.
    if (_isPause) parts_.setPaused(true);
}

void HEffectReseter::onEnabled() {
    _timer = 0;
    for (const Ref<HEffectBase>& step : parts_.steps) {
        if (step) step->Restore();
        // Tested again because Restore has run in between.
        if (step) step->sceneObject().setActive(true);
    }
    for (const auto& [trail, time] : parts_.trails)
        if (trail) trail->clear();
    Resume();
}

void HEffectReseter::onUpdate() {
    if (_isPause) return;
    _timer += HEffectBase::FrameTime();
    if (duration < 0 || _timer < duration) return;
    if (endAction == ENDACTION::HIDE)
        sceneObject().setActive(false);
    else
        sceneObject().destroy();
}

void HEffectReseter::setPaused(bool paused) {
    // While disabled, the flag keeps its value; an unchanged flag is not passed on to the parts.
    if (isEnabled() && std::exchange(_isPause, paused) != paused) parts_.setPaused(paused);
}

void HEffectReseter::describe(ClassOf<HEffectReseter>& it) {
    it.extends<Component>();
    it.field("endAction", &HEffectReseter::endAction);
    it.field("duration", &HEffectReseter::duration);
    it.operation("Pasue", &HEffectReseter::Pasue);
    it.operation("Resume", &HEffectReseter::Resume);
    it.holds(&HEffectReseter::parts_);
}
DORVO_CLASS(HEffectReseter);

}  // namespace dorvo
