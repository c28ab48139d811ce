#pragma once
#include <optional>

#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Moves its object, in its parent or in the world.
class TweenPosition final : public ValueTweener<Vector3> {
public:
    static void describe(ClassOf<TweenPosition>& it);
    TweenPosition() : ValueTweener(Vector3(0), Vector3(0)) {}
    /// Without `worldSpace` it stays in the space in which it was used last.
    static Ref<TweenPosition> Begin(const Ref<SceneObject>& object, float duration, Vector3 position,
                                    std::optional<bool> worldSpace = {});

    Vector3 value() override { return worldSpace ? transform().position() : transform().localPosition(); }
    void setValue(Vector3 position) override;

    bool worldSpace = false;

protected:
    void OnUpdate(float factor, bool isFinished) override;
};

}  // namespace dorvo
