/*
 * Shows a value on a slider and can move it there over time. The slider's change signal leads to
 * onSlid, which sends the change event, whether a drag or code caused it. Timed moves share one
 * tween, made at the first need and kept, whose step and end events are sent on from here. Of the
 * two ways to set the value, setValue stops that tween first and setValueWhileMoving leaves it
 * alone.
 */
#include "ui/widgets/controls/DorvoProgressBar.h"

#include "core/DorvoEventEnum.h"
#include "effects/tweens/DorvoTweenBarValue.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Slider.h"
#include "ui/atlases/GuiStatistics.h"

namespace dorvo {

void DorvoProgressBar::myAwake() {
    DorvoComponent::myAwake();
    if (slider()) slider()->onValueChanged().add({this, &DorvoProgressBar::onSlid});
    if (overlay()) GuiStatistics::setImageSprite(overlay());
}

// Without a slider this and the two limits read 0, and setting them does nothing.
float DorvoProgressBar::value() const { return slider() ? slider()->value() : 0; }

void DorvoProgressBar::setValue(float value) {
    stopTween();
    setValueWhileMoving(value);
}

void DorvoProgressBar::setValueWhileMoving(float value) {
    if (slider()) slider()->setValue(value);
}

float DorvoProgressBar::minValue() const { return slider() ? slider()->minimum() : 0; }

void DorvoProgressBar::setMinValue(float value) {
    if (slider()) slider()->setMinimum(value);
}

float DorvoProgressBar::maxValue() const { return slider() ? slider()->maximum() : 0; }

void DorvoProgressBar::setMaxValue(float value) {
    if (slider()) slider()->setMaximum(value);
}

// -1 tells that there is no picture.
float DorvoProgressBar::fillAmount() { return overlay() ? overlay()->fillAmount() : -1; }

void DorvoProgressBar::setFillAmount(float amount) {
    if (overlay()) overlay()->setFillAmount(amount);
}

bool DorvoProgressBar::getSelectedEnabled() const { return slider() && slider()->isInteractable(); }

void DorvoProgressBar::setSelectedEnabled(bool enabled) {
    if (slider()) slider()->setInteractable(enabled);
}

void DorvoProgressBar::tweenToVal(float target, float seconds) {
    if (hasEnded() || !slider()) return;
    // The comparison is exact, so even a tiny difference starts a move.
    if (value() == target) return stopTween();  // it may be on its way elsewhere
    // The listeners are added once, together with the tween. Adding them at each call would send
    // every step several times over.
    if (!barTween_) {
        barTween_ = create<DorvoTweenBarValue>(owner(), seconds);
        barTween_->addEventListener(DorvoEventEnum::onProgressEvent, {this, &DorvoProgressBar::onTweenStep});
        barTween_->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &DorvoProgressBar::onTweenEnd});
    }
    // The constructor's duration serves only the first move, so each call sets it again.
    barTween_->duration = seconds;
    // Only x carries the value. The start is read at this moment: a bar caught at 4 on its way
    // from 0 to 10 and now sent to 1 begins at 4.
    barTween_->setFromPos({value(), 0, 0});
    barTween_->setToPos({target, 0, 0});
    barTween_->play();
}

void DorvoProgressBar::stopTween() {
    // There is no tween before the first timed move.
    if (barTween_) barTween_->stop();
}

void DorvoProgressBar::onSlid(const Value& value) {
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onChangeEvent, value));
}

// The tween's own event stays with the tween; a new one takes over just its data.
void DorvoProgressBar::onTweenStep(DorvoEvent& event) {
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onProgressEvent, event.data));
}

// The end carries no data. A listener that needs the value has to ask for it.
void DorvoProgressBar::onTweenEnd(DorvoEvent&) { dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onCompleteEvent)); }

void DorvoProgressBar::describe(ClassOf<DorvoProgressBar>& it) {
    it.extends<DorvoComponent>();
    it.field("slider", &DorvoProgressBar::slider);
    it.field("overlay", &DorvoProgressBar::overlay);
    it.property("value", &DorvoProgressBar::value, &DorvoProgressBar::setValue);
    it.property("minValue", &DorvoProgressBar::minValue, &DorvoProgressBar::setMinValue);
    it.property("maxValue", &DorvoProgressBar::maxValue, &DorvoProgressBar::setMaxValue);
    // For scripts the two ways differ: assigning the property `value` stops a timed move, while
    // calling `setValue` lets it go on. Binding this name to the C++ method of the same name would
    // break moves that scripts expect to continue.
    it.operation("setValue", &DorvoProgressBar::setValueWhileMoving);
    it.operation("tweenToVal", &DorvoProgressBar::tweenToVal);
    it.operation("stopTween", &DorvoProgressBar::stopTween);
    it.operation("getSelectedEnabled", &DorvoProgressBar::getSelectedEnabled);
    it.operation("setSelectedEnabled", &DorvoProgressBar::setSelectedEnabled);
    it.holds(&DorvoProgressBar::barTween_);
}
DORVO_CLASS(DorvoProgressBar);

}  // namespace dorvo
