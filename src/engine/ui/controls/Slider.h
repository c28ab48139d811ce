#pragma once
#include "engine/ui/controls/SlidingControl.h"

namespace dorvo {

/// A number between two bounds, to be dragged or just to be shown as a bar.
class Slider : public SlidingControl {
public:
    static void describe(ClassOf<Slider>& it);

    float value() const { return value_; }
    void setValue(float value);
    /// Tells nobody.
    void setValueQuietly(float value);
    float minimum() const { return minimum_; }
    void setMinimum(float minimum);
    float maximum() const { return maximum_; }
    void setMaximum(float maximum);
    /// Only whole numbers.
    bool isWhole() const { return whole_; }
    void setWhole(bool whole);

    /// What grows with the value: a filled image by its amount, anything else by its size.
    const Ref<RectTransform>& fill() const { return fill_.rect; }
    void setFill(const Ref<RectTransform>& fill) { setPart(fill_, fill); }

protected:
    float handlePlace() const override;
    void slideTo(float place) override;
    void showValue() override;

private:
    float allowed(float value) const;

    float value_ = 0, minimum_ = 0, maximum_ = 1;
    bool whole_ = false;
};

}  // namespace dorvo
