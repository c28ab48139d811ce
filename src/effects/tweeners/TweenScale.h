/*
 * Declares a tweener that blends between two scale vectors. Both ends are zero until Begin or a
 * caller sets them, and its own OnUpdate replaces the inherited one.
 */
#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Lets its object grow or shrink.
class TweenScale final : public ValueTweener<Vector3> {
public:
    static void describe(ClassOf<TweenScale>& it);
    TweenScale() : ValueTweener(Vector3(0), Vector3(0)) {}
    static Ref<TweenScale> Begin(const Ref<SceneObject>& object, float duration, Vector3 scale);

    Vector3 value() override;
    void setValue(Vector3 scale) override;

protected:
    void OnUpdate(float factor, bool isFinished) override;
};

}  // namespace dorvo
