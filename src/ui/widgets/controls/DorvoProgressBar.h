#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoTweenBarValue;
class Slider;

/// A bar: the slider on its object, whose picture is "Fill Area/Fill". It can take its time to reach a value.
///
/// Each new value sends "onChangeEvent". A timed move also sends "onProgressEvent" at each step, and "onCompleteEvent"
/// at its end. None of them has a target.
class DorvoProgressBar : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoProgressBar>& it);

    float value() const;
    /// Stops a timed move.
    void setValue(float value);
    /// Lets a timed move go on. The scripts know this one as `setValue`.
    void setValueWhileMoving(float value);
    float minValue() const;
    void setMinValue(float value);
    float maxValue() const;
    void setMaxValue(float value);
    /// Of its picture.
    float fillAmount() override;
    void setFillAmount(float amount) override;

    /// From where it is now. When it is there already it stays, and sends nothing.
    void tweenToVal(float target, float seconds);
    void stopTween();

    /// Whether the player can drag it.
    bool getSelectedEnabled() const;
    void setSelectedEnabled(bool enabled);

protected:
    void myAwake() override;

private:
    void onSlid(const Value& value);
    void onTweenStep(DorvoEvent& event);
    void onTweenEnd(DorvoEvent&);

    WidgetPart<Slider> slider{this};
    WidgetPart<Image> overlay{this, "Fill Area/Fill"};
    Ref<DorvoTweenBarValue> barTween_;
};

}  // namespace dorvo
