#pragma once
#include "effects/tweeners/TweenHeight.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Changes its target's height between the x of its ends.
class DorvoTweenHeight : public DrivingTween<TweenHeight> {
public:
    static void describe(ClassOf<DorvoTweenHeight>& it);
    DorvoTweenHeight(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration) {}

protected:
    void setUp(TweenHeight& tweener) override;
};

}  // namespace dorvo
