#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"

namespace dorvo {

/// Shakes its target, on each axis as strongly as `toPos` says. The scale is punched rather than shaken.
class DorvoAnimTweenShake : public DorvoAnimTweenBase {
public:
    static void describe(ClassOf<DorvoAnimTweenShake>& it);
    DorvoAnimTweenShake(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    Ref<Tween> InitAnimTween() override;

    enum ShakeType { Position, Scale, Rotation };
    std::int32_t shakeType = Position;  // any other number shakes the position too
    std::int32_t vibrato = 0;           // swings a second
    float randomness = 0;
    bool fadeOut = false;
    // For the scripts.
    std::int32_t offsetX = 0, offsetY = 0;
    Vector3 cacheCompPos{0};
};

}  // namespace dorvo
