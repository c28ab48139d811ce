#pragma once
#include "effects/tweeners/TweenRotation.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Turns its target between two sets of Euler angles.
class DorvoTweenRotation : public DrivingTween<TweenRotation> {
public:
    static void describe(ClassOf<DorvoTweenRotation>& it);
    DorvoTweenRotation(const Ref<SceneObject>& target, float duration)
        : DrivingTween(target, duration, Kind::showing) {}

    void play() override;
    void setUnscaledTime() override;

protected:
    void setUp(TweenRotation& tweener) override;
};

}  // namespace dorvo
