#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"

namespace dorvo {

/// Turns its target between two sets of Euler angles.
class DorvoAnimTweenRotation : public DorvoAnimTweenBase {
public:
    static void describe(ClassOf<DorvoAnimTweenRotation>& it);
    DorvoAnimTweenRotation(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    Ref<Tween> InitAnimTween() override;

    RotateMode optionalRotationMode = RotateMode::fastBeyond360;
    // For the scripts.
    Vector3 cacheCompPos{0};
    bool worldSpace = false;
};

}  // namespace dorvo
