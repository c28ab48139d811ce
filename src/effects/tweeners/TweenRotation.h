#pragma once
#include "effects/tweeners/UITweener.h"

namespace dorvo {

/// Turns its object between two sets of Euler angles: each axis by itself, so that 0 to 350 goes the long way round, or
/// with `quaternionLerp` by the shortest way.
class TweenRotation : public UITweener {
public:
    static void describe(ClassOf<TweenRotation>& it);
    static Ref<TweenRotation> Begin(const Ref<SceneObject>& object, float duration, Quaternion rotation,
                                    bool usequaternionLerp = false);

    Quaternion value() const { return transform().localRotation(); }
    void setValue(Quaternion rotation) { holder<Transform>().setLocalRotation(rotation); }
    void SetStartToCurrentValue() override { from = toEulerAngles(value()); }
    void SetEndToCurrentValue() override { to = toEulerAngles(value()); }
    void SetCurrentValueToStart() { setValue(fromEulerAngles(from)); }
    void SetCurrentValueToEnd() override { setValue(fromEulerAngles(to)); }

    Vector3 from{0}, to{0};
    bool quaternionLerp = false;

protected:
    void OnUpdate(float factor, bool isFinished) override;
};

}  // namespace dorvo
