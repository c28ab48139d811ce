#pragma once
#include "effects/tweens/SteppedTween.h"

namespace dorvo {

class DorvoImage;

/// Fills or empties the image widget on its target, as a cool-down does.
class DorvoTweenFillAmount : public SteppedTween {
public:
    static void describe(ClassOf<DorvoTweenFillAmount>& it);
    DorvoTweenFillAmount(const Ref<SceneObject>& target, float duration) : SteppedTween(target, duration) {}

    void play() override;

protected:
    void showFrame() override { fill(valueNow()); }
    void showEnd() override { fill(toPos().x); }

private:
    void fill(float amount);

    Ref<DorvoImage> text;  // the widget that it fills
};

}  // namespace dorvo
