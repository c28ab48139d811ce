#pragma once
#include "engine/ui/controls/SlidingControl.h"

namespace dorvo {

/// Shows and sets which part of something larger is in view.
class Scrollbar : public SlidingControl {
public:
    static void describe(ClassOf<Scrollbar>& it);

    /// 0 at the start, 1 at the end.
    float value() const { return value_; }
    void setValue(float value);
    /// Tells nobody.
    void setValueQuietly(float value);
    /// The part in view: how much of the track the handle takes.
    float size() const { return size_; }
    void setSize(float size);

protected:
    float handlePlace() const override { return value_ * (1 - size_) + size_ / 2; }
    void slideTo(float place) override;
    void showValue() override;

private:
    float value_ = 0, size_ = 0.2f;
};

}  // namespace dorvo
