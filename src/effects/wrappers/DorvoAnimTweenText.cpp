/*
 * Hands the text and the rich text flag to the animation and has the base build a typing tween.
 * Both are copied at each `InitAnimTween`, so a `textStr` changed afterwards shows only once a
 * tween is built again.
 */
#include "effects/wrappers/DorvoAnimTweenText.h"

namespace dorvo {

Ref<Tween> DorvoAnimTweenText::InitAnimTween() {
    animTween->endText = textStr;
    animTween->richText = richText;
    return build(TweenAnimation::Kind::typing);
}

void DorvoAnimTweenText::describe(ClassOf<DorvoAnimTweenText>& it) {
    it.extends<DorvoAnimTweenBase>();
    it.constructor<const Ref<SceneObject>&, float>();
    it.property("textStr", &DorvoAnimTweenText::textStr);
    it.property("richText", &DorvoAnimTweenText::richText);
    it.property("offsetX", &DorvoAnimTweenText::offsetX);
    it.property("offsetY", &DorvoAnimTweenText::offsetY);
    it.property("cacheCompPos", &DorvoAnimTweenText::cacheCompPos);
    it.property("worldSpace", &DorvoAnimTweenText::worldSpace);
}
DORVO_CLASS(DorvoAnimTweenText);

}  // namespace dorvo
