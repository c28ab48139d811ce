#pragma once
#include "effects/tweeners/ValueTweener.h"

namespace dorvo {

class DorvoPanel;
class Graphic;

/// Fades the first of its object's raw image, image, text and panel. Without any it does nothing.
class TweenAlpha : public ValueTweener<float> {
public:
    static void describe(ClassOf<TweenAlpha>& it);
    TweenAlpha() : ValueTweener(1, 1) {}
    static Ref<TweenAlpha> Begin(const Ref<SceneObject>& object, float duration, float alpha);

    float value() override;
    void setValue(float alpha) override;

protected:
    void OnUpdate(float factor, bool isFinished) override;

private:
    void findFaded();

    bool hasLooked_ = false;
    Ref<Graphic> graphic_;
    Ref<DorvoPanel> fadedPanel_;
};

}  // namespace dorvo
