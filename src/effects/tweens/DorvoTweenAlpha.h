#pragma once
#include "effects/tweeners/TweenAlpha.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Fades its target between the x of its ends.
class DorvoTweenAlpha : public DrivingTween<TweenAlpha> {
public:
    static void describe(ClassOf<DorvoTweenAlpha>& it);
    DorvoTweenAlpha(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration) {}

    /// Sets the alpha at once, if it has played before. At 1 the fade ends.
    void setAlphaValue(float alpha);

protected:
    void setUp(TweenAlpha& tweener) override;
};

}  // namespace dorvo
