#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Moves a rectangle along an arc that bends towards `ctrlPos`.
class TweenBezier2D : public ValueTweener<Vector2> {
public:
    static void describe(ClassOf<TweenBezier2D>& it);
    TweenBezier2D() : ValueTweener(Vector2(0), Vector2(0)) {}
    static Ref<TweenBezier2D> Begin(const Ref<SceneObject>& object, float duration, Vector2 toPos, Vector2 ctrlPos);

    Vector2 value() override { return getAnchoredPosition(); }
    void setValue(Vector2 position) override { setAnchoredPosition(position); }

    Vector2 ctrlPos{0};

protected:
    void OnUpdate(float factor, bool isFinished) override;
};

}  // namespace dorvo
