/*
 * Keeps a value and a handle size between 0 and 1, and turns a place on the track back into a
 * value.
 */
#include "engine/ui/controls/Scrollbar.h"

#include <algorithm>
#include <cmath>

#include "engine/object/ClassOf.h"

namespace dorvo {

void Scrollbar::setValue(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == value_ || std::isnan(value)) return;
    setValueQuietly(value);
    onValueChanged().raise(value);
}
void Scrollbar::setValueQuietly(float value) {
    if (!std::isnan(value)) value_ = std::clamp(value, 0.0f, 1.0f);
    showValue();
}
void Scrollbar::setSize(float size) {
    if (!std::isnan(size)) size_ = std::clamp(size, 0.0f, 1.0f);
    showValue();
}

void Scrollbar::slideTo(float place) {
    // The inverse of handlePlace(): with a size of 0.2 the middle runs from 0.1 to 0.9, so place
    // 0.3 gives 0.2 / 0.8 = 0.25. At size 1 there is no room to move, and the division would be by
    // 0.
    if (size_ < 1) setValue((place - size_ / 2) / (1 - size_));
}
void Scrollbar::showValue() { span(handle_, handlePlace() - size_ / 2, handlePlace() + size_ / 2); }

void Scrollbar::describe(ClassOf<Scrollbar>& it) {
    it.extends<SlidingControl>();
    it.field("size", &Scrollbar::size, &Scrollbar::setSize);
    it.field("value", &Scrollbar::value, &Scrollbar::setValue);
    it.takeAnyNumber({"size", "value"});
}
DORVO_CLASS(Scrollbar);

}  // namespace dorvo
