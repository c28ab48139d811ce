#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"

namespace dorvo {

/// Lets its target grow or shrink.
class DorvoAnimTweenScale : public DorvoAnimTweenBase {
public:
    static void describe(ClassOf<DorvoAnimTweenScale>& it);
    DorvoAnimTweenScale(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    Ref<Tween> InitAnimTween() override;

    // For the scripts.
    std::int32_t offsetX = 0, offsetY = 0;
    Vector3 cacheCompPos{0};
    bool worldSpace = false;
};

}  // namespace dorvo
