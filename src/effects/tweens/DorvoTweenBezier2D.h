#pragma once
#include "effects/tweeners/TweenBezier2D.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Moves a rectangle along an arc that bends towards `ctrlPos`.
class DorvoTweenBezier2D : public DrivingTween<TweenBezier2D> {
public:
    static void describe(ClassOf<DorvoTweenBezier2D>& it);
    DorvoTweenBezier2D(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration, Kind::move) {}

    Vector3 ctrlPos{0};

protected:
    void setUp(TweenBezier2D& tweener) override;
};

}  // namespace dorvo
