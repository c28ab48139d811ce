#pragma once
#include "effects/tweeners/TweenWidth.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Changes its target's width between the x of its ends.
class DorvoTweenWidth : public DrivingTween<TweenWidth> {
public:
    static void describe(ClassOf<DorvoTweenWidth>& it);
    DorvoTweenWidth(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration) {}

protected:
    void setUp(TweenWidth& tweener) override;
};

}  // namespace dorvo
