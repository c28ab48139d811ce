#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"

namespace dorvo {

/// Types `textStr` into its target's text.
class DorvoAnimTweenText : public DorvoAnimTweenBase {
public:
    static void describe(ClassOf<DorvoAnimTweenText>& it);
    DorvoAnimTweenText(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    Ref<Tween> InitAnimTween() override;

    std::string textStr;
    bool richText = false;  // tags take no time
    // For the scripts.
    std::int32_t offsetX = 0, offsetY = 0;
    Vector3 cacheCompPos{0};
    bool worldSpace = false;
};

}  // namespace dorvo
