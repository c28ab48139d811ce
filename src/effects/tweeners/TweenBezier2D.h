/*
 * Ties the start and end of a curved move to the rectangle's anchored position, so all points are
 * distances from its anchors.
 */
#pragma once
#include "effects/tweeners/UITweener.h"

namespace dorvo {

/// Moves a rectangle along an arc that bends towards `ctrlPos`.
class TweenBezier2D : public UITweener {
public:
    static void describe(ClassOf<TweenBezier2D>& it);
    static Ref<TweenBezier2D> Begin(const Ref<SceneObject>& object, float duration, Vector2 _toPos, Vector2 _ctrlPos);

    Vector2 value() { return getAnchoredPosition(); }
    void setValue(Vector2 position) { setAnchoredPosition(position); }
    void SetStartToCurrentValue() override { fromPos = value(); }
    void SetEndToCurrentValue() override { toPos = value(); }
    void SetCurrentValueToStart() { setValue(fromPos); }
    void SetCurrentValueToEnd() override { setValue(toPos); }

    // The curve starts at `fromPos` and ends at `toPos`; `ctrlPos` only pulls it and is in general
    // not passed through.
    Vector2 fromPos{0}, ctrlPos{0}, toPos{0};

protected:
    void OnUpdate(float factor, bool isFinished) override;
};

}  // namespace dorvo
