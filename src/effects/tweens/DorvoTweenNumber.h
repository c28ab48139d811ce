#pragma once
#include "effects/tweens/SteppedTween.h"

namespace dorvo {

class DorvoText;

/// Counts in the text widget on its target, by the same whole step each frame. From a number to itself it never ends.
class DorvoTweenNumber : public SteppedTween {
public:
    static void describe(ClassOf<DorvoTweenNumber>& it);
    DorvoTweenNumber(const Ref<SceneObject>& target, float duration) : SteppedTween(target, duration) {}

    void play() override;
    bool willFinish() const override { return sep_frame != 0; }

protected:
    void step() override;
    void showFrame() override { showNumber(shown_); }
    void showEnd() override { showNumber(end_); }

private:
    void showNumber(std::int64_t number);

    Ref<DorvoText> text;
    std::int64_t shown_ = 0, end_ = 0;
    std::int64_t sep_frame = 0;  // its step
};

}  // namespace dorvo
