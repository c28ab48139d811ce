#pragma once
#include "effects/tweens/SteppedTween.h"

namespace dorvo {

/// What a bar offers the tween that moves it.
class ITweenedBar {
public:
    virtual ~ITweenedBar() = default;
    virtual float tweenedValue() = 0;
    /// Sets its value without stopping the tween.
    virtual void setTweenedValue(float value) = 0;
};

/// Moves the progress bar on its target, and sends "onProgressEvent" with each new value before the last.
class DorvoTweenBarValue : public SteppedTween {
public:
    static void describe(ClassOf<DorvoTweenBarValue>& it);
    DorvoTweenBarValue(const Ref<SceneObject>& target, float duration) : SteppedTween(target, duration) {}

    void play() override;

protected:
    void showFrame() override;
    void showEnd() override;

private:
    Ref<ITweenedBar> bar_;
};

}  // namespace dorvo
