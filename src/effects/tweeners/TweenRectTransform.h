#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Moves a rectangle by its distance from its anchors.
class TweenRectTransform : public ValueTweener<Vector3> {
public:
    static void describe(ClassOf<TweenRectTransform>& it);
    TweenRectTransform() : ValueTweener(Vector3(0), Vector3(0)) {}
    static Ref<TweenRectTransform> Begin(const Ref<SceneObject>& object, float duration, Vector3 position);

    Vector3 value() override;
    void setValue(Vector3 position) override;
};

}  // namespace dorvo
