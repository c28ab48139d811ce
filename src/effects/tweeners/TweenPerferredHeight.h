#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

/// Changes the height that its layout element asks for, so that its neighbours make room.
class TweenPerferredHeight : public ValueTweener<std::int32_t> {
public:
    static void describe(ClassOf<TweenPerferredHeight>& it);
    TweenPerferredHeight() : ValueTweener(100, 100) {}
    static Ref<TweenPerferredHeight> Begin(const Ref<SceneObject>& object, float duration, std::int32_t height);

    std::int32_t value() override;
    void setValue(std::int32_t height) override;
};

}  // namespace dorvo
