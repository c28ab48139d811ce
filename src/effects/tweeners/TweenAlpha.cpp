/*
 * Fades whatever the object shows. The first read or write looks for a target and remembers the
 * outcome, so a graphic added later is not noticed. After that, reads and writes go either to the
 * graphic's colour or to the panel, never to both.
 */
#include "effects/tweeners/TweenAlpha.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "ui/DorvoPanel.h"

namespace dorvo {

Ref<TweenAlpha> TweenAlpha::Begin(const Ref<SceneObject>& object, float duration, float alpha) {
    return leadTo(UITweener::Begin<TweenAlpha>(object, duration), alpha);
}

void TweenAlpha::findFaded() {
    // Set even when nothing is found, so the search is not repeated each frame.
    if (std::exchange(hasLooked_, true)) return;
    graphic_ = sceneObject().get<RawImage>();
    if (!graphic_) graphic_ = sceneObject().get<Image>();
    if (!graphic_) graphic_ = sceneObject().get<Text>();
    if (!graphic_) fadedPanel_ = panel();
}

float TweenAlpha::value() {
    findFaded();
    // With nothing to fade it counts as opaque.
    return graphic_ ? graphic_->color().a : fadedPanel_ ? fadedPanel_->alpha() : 1;
}

void TweenAlpha::setValue(float alpha) {
    findFaded();
    if (fadedPanel_) fadedPanel_->setAlpha(alpha);
    if (!graphic_) return;
    // The colour is read afresh, so that changes made to red, green and blue during the fade
    // survive.
    Color color = graphic_->color();
    color.a = alpha;
    graphic_->setColor(color);
}

// The clamp keeps a factor of 1.2 from going beyond `to`.
void TweenAlpha::OnUpdate(float factor, bool) { setValue(std::lerp(from, to, std::clamp(factor, 0.0f, 1.0f))); }

void TweenAlpha::describe(ClassOf<TweenAlpha>& it) {
    it.extends<UITweener>();
    it.field("from", &TweenAlpha::from);
    it.field("to", &TweenAlpha::to);
    it.property("_value", &TweenAlpha::value, &TweenAlpha::setValue);
    it.property("alpha", &TweenAlpha::value, &TweenAlpha::setValue);
    it.holds(&TweenAlpha::graphic_, &TweenAlpha::fadedPanel_);
}
DORVO_CLASS(TweenAlpha);

}  // namespace dorvo
