#pragma once
#include "effects/tweeners/TweenTextNumber.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Counts in its target's text between the x of its ends.
class DorvoTweenTextNumber : public DrivingTween<TweenTextNumber> {
public:
    static void describe(ClassOf<DorvoTweenTextNumber>& it);
    DorvoTweenTextNumber(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration) {}

    std::string endStr;  // stands behind the number

protected:
    void setUp(TweenTextNumber& tweener) override;
};

}  // namespace dorvo
