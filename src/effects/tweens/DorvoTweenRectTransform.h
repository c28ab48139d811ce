#pragma once
#include "effects/tweeners/TweenRectTransform.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Moves a rectangle by its distance from its anchors.
class DorvoTweenRectTransform : public DrivingTween<TweenRectTransform> {
public:
    static void describe(ClassOf<DorvoTweenRectTransform>& it);
    DorvoTweenRectTransform(const Ref<SceneObject>& target, float duration)
        : DrivingTween(target, duration, Kind::move) {}

protected:
    void setUp(TweenRectTransform& tweener) override;
};

}  // namespace dorvo
