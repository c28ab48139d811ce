#include "launch/UILoading.h"

#include <algorithm>

#include "engine/object/Finite.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace dorvo {

void UILoading::setProgress(float value, bool tween, float time) {
    if (!isFinite(value)) return;  // none of no files
    target_ = std::clamp(value, 0.0f, 1.0f);
    speed_ = tween && time > 0 ? std::abs(target_ - shown_) / time : 0;
    if (speed_ > 0) return;
    shown_ = target_;
    if (bar) bar->setFillAmount(shown_);
}

void UILoading::onUpdate() {
    if (speed_ <= 0 || shown_ == target_) return;
    float step = speed_ * static_cast<float>(Clock::realDelta());
    shown_ = shown_ < target_ ? std::min(target_, shown_ + step) : std::max(target_, shown_ - step);
    if (bar) bar->setFillAmount(shown_);
}

void UILoading::addInfo(const std::string& text, bool stopTween) {
    if (stopTween) speed_ = 0;
    if (info) info->setText(text);
}

void UILoading::showBG(bool show, bool) {
    if (background) background->setActive(show);
}

void UILoading::describe(ClassOf<UILoading>& it) {
    it.extends<DorvoBehaviour>();
    it.field("background", &UILoading::background);
    it.field("bar", &UILoading::bar);
    it.field("info", &UILoading::info);
}
DORVO_CLASS(UILoading);

}  // namespace dorvo
