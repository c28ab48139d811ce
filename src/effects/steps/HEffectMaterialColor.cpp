/*
 * Shifts chosen channels of material colours towards `toColor` as a curve rises. It adds only the
 * change since the last frame, measured by `_beforeValue`, so other changes to the same colours
 * are kept while it runs. `undo` sets the noted colours outright.
 */
#include "effects/steps/HEffectMaterialColor.h"

#include <utility>

#include "engine/drawing/renderers/Renderer.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void HEffectMaterialColor::prepare() {
    _material = OwnMaterial(sceneObject());
    if (!_material) return;
    // A single name is taken without asking the material; of several, those it lacks are left out.
    for (const std::string& name : propertyNames)
        if (propertyNames.size() == 1 || _material->has(name)) _originValues.emplace_back(name, _material->color(name));
    // Shows the curve's first value at once, without waiting for the delay.
    _Run(0, 0);
}

void HEffectMaterialColor::onCopied(const Component& original) {
    const auto& from = static_cast<const HEffectMaterialColor&>(original);
    _material.followCopy(from._material, sceneObject());
    // `prepare` may have changed the colours before any run, which a `_beforeValue` other than 0
    // reveals. If neither holds, the copy has nothing to put back.
    if (!_material || !isEnabled() || (!from._hasRun && from._beforeValue == 0)) return;
    for (const auto& [name, origin] : from._originValues)
        _material->set(name, mix(_material->color(name), origin, enableWhich));
}

void HEffectMaterialColor::_Run(float runTime, float) {
    if (!_material) return;
    static constexpr float Color::* channels[] = {&Color::r, &Color::g, &Color::b, &Color::a};
    float value = curve->at(runTime / period), change = value - std::exchange(_beforeValue, value);
    if (change == 0) return;
    for (const auto& [name, origin] : _originValues) {
        Color color = _material->color(name);
        for (std::size_t i = 0; i < 4 && i < enableWhich.size(); ++i)
            if (enableWhich[i]) color.*channels[i] += change * (toColor.*channels[i] - origin.*channels[i]);
        // Written once for each property, after all its channels are done.
        _material->set(name, color);
    }
}

void HEffectMaterialColor::undo() {
    if (!_material) return;
    for (const auto& [name, origin] : _originValues) _material->set(name, origin);
    // Must come before the run, which then adds the curve's first value in full to the restored
    // colours.
    _beforeValue = 0;
    _Run(0, 0);
}

void HEffectMaterialColor::describe(ClassOf<HEffectMaterialColor>& it) {
    it.extends<HEffectBase>();
    it.field("toColor", &HEffectMaterialColor::toColor);
    it.field("curve", &HEffectMaterialColor::curve);
    it.field("enableWhich", &HEffectMaterialColor::enableWhich);
    it.field("period", &HEffectMaterialColor::period);
    it.field("propertyNames", &HEffectMaterialColor::propertyNames);
    it.holds(&HEffectMaterialColor::_material);
}
DORVO_CLASS(HEffectMaterialColor);

}  // namespace dorvo
