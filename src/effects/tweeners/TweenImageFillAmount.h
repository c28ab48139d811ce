/*
 * Lets the common value tweener drive an image's fill amount through one getter and one setter.
 */
#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Fills or empties its object's image.
class TweenImageFillAmount : public ValueTweener<float> {
public:
    static void describe(ClassOf<TweenImageFillAmount>& it);
    // Unless set otherwise, it goes from 0 to 1.
    TweenImageFillAmount() : ValueTweener(0, 1) {}
    static Ref<TweenImageFillAmount> Begin(const Ref<SceneObject>& object, float duration, float amount);

    float value() override;
    void setValue(float amount) override;
};

}  // namespace dorvo
