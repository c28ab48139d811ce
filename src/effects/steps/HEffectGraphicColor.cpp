/*
 * Writes a curve's value into the chosen channels of a graphic's colour each frame. The other
 * channels are read afresh each time, so changes made to them elsewhere last until `undo` puts
 * back the whole colour.
 */
#include "effects/steps/HEffectGraphicColor.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Graphic.h"

namespace dorvo {

void HEffectGraphicColor::prepare() {
    _graphic = sceneObject().get<Graphic>();
    if (_graphic) _originValue = _graphic->color();
}

void HEffectGraphicColor::onCopied(const Component& original) {
    const auto& from = static_cast<const HEffectGraphicColor&>(original);
    // A copy made in mid-run has the animated colour. The original's noted channels are put back,
    // or the copy's `prepare` would take the animated ones for its start.
    Graphic* graphic = from._graphic && from._hasRun && isEnabled() ? sceneObject().get<Graphic>() : nullptr;
    if (graphic) graphic->setColor(mix(graphic->color(), from._originValue, enableWhich));
}

void HEffectGraphicColor::_Run(float runTime, float) {
    if (!_graphic) return;
    const float value = curve->at(runTime / period);
    _graphic->setColor(mix(_graphic->color(), {value, value, value, value}, enableWhich));
}

void HEffectGraphicColor::undo() {
    if (_graphic) _graphic->setColor(_originValue);
}

void HEffectGraphicColor::describe(ClassOf<HEffectGraphicColor>& it) {
    it.extends<HEffectBase>();
    it.field("curve", &HEffectGraphicColor::curve);
    it.field("enableWhich", &HEffectGraphicColor::enableWhich);
    it.field("period", &HEffectGraphicColor::period);
    it.holds(&HEffectGraphicColor::_graphic);
}
DORVO_CLASS(HEffectGraphicColor);

}  // namespace dorvo
