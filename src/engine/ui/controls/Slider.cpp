/*
 * Keeps a number within its bounds and shows it as a handle and a fill. New values pass through
 * allowed() before they are stored, and listeners are told only if the result differs from the
 * value held. A drag goes the other way, from a place between 0 and 1 to a value.
 */
#include "engine/ui/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

namespace dorvo {

float Slider::allowed(float value) const {
    if (!(value >= minimum_)) return minimum_;  // what isn't a number too
    // With the maximum below the minimum, the minimum wins: bounds of 5 and 3 allow only 5.
    value = std::min(value, std::max(minimum_, maximum_));
    return whole_ ? std::round(value) : value;
}

void Slider::setValue(float value) {
    value = allowed(value);
    if (value == value_) return;
    setValueQuietly(value);
    onValueChanged().raise(value);
}
void Slider::setValueQuietly(float value) {
    value_ = allowed(value);
    showValue();
}
void Slider::setMinimum(float minimum) {
    minimum_ = finite(minimum, "minValue");
    setValue(value_);
    // Returns early when the value still fits, yet its place may have moved, hence the showValue()
    // after it: with a maximum of 10, raising the minimum from 0 to 5 takes value 5 from place 0.5
    // to 0.
    showValue();
}
void Slider::setMaximum(float maximum) {
    maximum_ = finite(maximum, "maxValue");
    setValue(value_);
    showValue();
}
void Slider::setWhole(bool whole) {
    whole_ = whole;
    setValue(value_);
}

float Slider::handlePlace() const { return maximum_ > minimum_ ? (value_ - minimum_) / (maximum_ - minimum_) : 0; }
void Slider::slideTo(float place) { setValue(minimum_ + std::clamp(place, 0.0f, 1.0f) * (maximum_ - minimum_)); }

void Slider::showValue() {
    float place = handlePlace();
    span(handle_, place, place);
    auto* image = fill() ? fill()->sceneObject().get<Image>() : nullptr;
    if (image && image->type() == Image::Type::filled)
        image->setFillAmount(place);
    else
        span(fill_, 0, place);
}

void Slider::describe(ClassOf<Slider>& it) {
    it.extends<SlidingControl>();
    it.field("fillRect", &Slider::fill, &Slider::setFill);
    it.field("minValue", &Slider::minimum, &Slider::setMinimum);
    it.field("maxValue", &Slider::maximum, &Slider::setMaximum);
    it.field("wholeNumbers", &Slider::isWhole, &Slider::setWhole);
    it.field("value", &Slider::value, &Slider::setValue);
}
DORVO_CLASS(Slider);

}  // namespace dorvo
