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
    if (Graphic* graphic = from._graphic ? sceneObject().get<Graphic>() : nullptr) graphic->setColor(from._originValue);
}

void HEffectGraphicColor::_Run(float runTime, float) {
    if (!_graphic) return;
    Color color = _graphic->color();
    float* channels[] = {&color.r, &color.g, &color.b, &color.a};
    for (std::size_t i = 0; i < 4 && i < enableWhich.size(); ++i)
        if (enableWhich[i]) *channels[i] = curve->at(runTime / period);
    _graphic->setColor(color);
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
