#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

class Text;

/// Counts up or down in its object's text.
class TweenTextNumber : public ValueTweener<std::int32_t> {
public:
    static void describe(ClassOf<TweenTextNumber>& it);
    TweenTextNumber() : ValueTweener(0, 100) {}
    static Ref<TweenTextNumber> Begin(const Ref<SceneObject>& object, float duration, std::int32_t number);

    /// The number that it showed last; the text is never read.
    std::int32_t value() override { return shown_; }
    void setValue(std::int32_t number) override;
    /// It counts as shown, too.
    void setFrom(std::int32_t number) { from = shown_ = number; }

    std::string endStr;  // stands behind the number

protected:
    void OnUpdate(float factor, bool isFinished) override;

private:
    std::int32_t shown_ = 0;
    bool hasLooked_ = false;
    Ref<Text> text_;
};

}  // namespace dorvo
