#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Changes the width of its rectangle, in whole units.
class TweenWidth : public ValueTweener<std::int32_t> {
public:
    static void describe(ClassOf<TweenWidth>& it);
    TweenWidth() : ValueTweener(100, 100) {}
    static Ref<TweenWidth> Begin(const Ref<SceneObject>& object, float duration, std::int32_t width);

    std::int32_t value() override;
    void setValue(std::int32_t width) override;
};

}  // namespace dorvo
