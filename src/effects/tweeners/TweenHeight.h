#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Changes the height of its rectangle, in whole units.
class TweenHeight : public ValueTweener<std::int32_t> {
public:
    static void describe(ClassOf<TweenHeight>& it);
    TweenHeight() : ValueTweener(100, 100) {}
    static Ref<TweenHeight> Begin(const Ref<SceneObject>& object, float duration, std::int32_t height);

    std::int32_t value() override;
    void setValue(std::int32_t height) override;
};

}  // namespace dorvo
