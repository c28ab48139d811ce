#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"

namespace dorvo {

/// Moves its target. With `fromAnchor` it starts at an offset from where it rests, not at `fromPos`.
class DorvoAnimTweenMove : public DorvoAnimTweenBase {
public:
    static void describe(ClassOf<DorvoAnimTweenMove>& it);
    DorvoAnimTweenMove(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    Ref<Tween> InitAnimTween() override;

    bool worldSpace = false;
    std::int32_t offsetX = 0, offsetY = 0;
    Vector3 cacheCompPos{0};  // where it rests; zero: where it stands
};

}  // namespace dorvo
