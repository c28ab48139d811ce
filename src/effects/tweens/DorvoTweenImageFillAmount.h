#pragma once
#include "effects/tweeners/TweenImageFillAmount.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Fills its target's image between the x of its ends.
class DorvoTweenImageFillAmount : public DrivingTween<TweenImageFillAmount> {
public:
    static void describe(ClassOf<DorvoTweenImageFillAmount>& it);
    DorvoTweenImageFillAmount(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration) {}

protected:
    void setUp(TweenImageFillAmount& tweener) override;
};

}  // namespace dorvo
