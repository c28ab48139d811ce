#pragma once
#include "effects/tweeners/TweenTransform.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Plays the `TweenTransform` on its target, between the transforms that the caller has set there.
class DorvoTweenProp : public DrivingTween<TweenTransform> {
public:
    static void describe(ClassOf<DorvoTweenProp>& it);
    DorvoTweenProp(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration, Kind::showing) {}

protected:
    void setUp(TweenTransform& tweener) override {}
};

}  // namespace dorvo
