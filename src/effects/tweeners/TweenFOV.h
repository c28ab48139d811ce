#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Widens or narrows the field of view of its object's camera.
class TweenFOV : public ValueTweener<float> {
public:
    static void describe(ClassOf<TweenFOV>& it);
    TweenFOV() : ValueTweener(45, 45) {}
    static Ref<TweenFOV> Begin(const Ref<SceneObject>& object, float duration, float degrees);

    float value() override;
    void setValue(float degrees) override;
};

}  // namespace dorvo
