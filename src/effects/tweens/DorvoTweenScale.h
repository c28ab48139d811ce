/*
 * Declares a tween that leaves the running to `DrivingTween`; being of the plain kind, it neither
 * activates its target nor can be paused.
 */
#pragma once
#include "effects/tweeners/TweenScale.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Lets its target grow or shrink.
class DorvoTweenScale : public DrivingTween<TweenScale> {
public:
    static void describe(ClassOf<DorvoTweenScale>& it);
    DorvoTweenScale(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration) {}

protected:
    void setUp(TweenScale& tweener) override;
};

}  // namespace dorvo
