/*
 * Shows a whole number, followed by endStr, in the object's text. Steps and outside callers both
 * go through setValue, which remembers the number, so a new Begin counts on from the last one
 * shown.
 */
#include "effects/tweeners/TweenTextNumber.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/ui/Text.h"

namespace dorvo {

Ref<TweenTextNumber> TweenTextNumber::Begin(const Ref<SceneObject>& object, float duration, std::int32_t number) {
    return leadTo(UITweener::Begin<TweenTextNumber>(object, duration), number);
}

void TweenTextNumber::setValue(std::int32_t number) {
    shown_ = number;
    // The flag is set even when the search fails, so an object without a text is searched once,
    // not in every frame.
    if (!std::exchange(hasLooked_, true)) text_ = sceneObject().get<Text>();
    if (text_) text_->setText(std::to_string(number) + endStr);
}

/// In double precision: a float misses whole numbers from 17 million on, and a score would end on the wrong one.
void TweenTextNumber::OnUpdate(float factor, bool) {
    // The clamp stops an overshooting curve at the ends. The cast drops the fraction: from 0 to
    // 100, a factor of 0.999 shows 99, and only 1 shows 100.
    setValue(static_cast<std::int32_t>(std::lerp(double(from), double(to), std::clamp<double>(factor, 0, 1))));
}

void TweenTextNumber::describe(ClassOf<TweenTextNumber>& it) {
    it.extends<UITweener>();
    it.field("from", +[](TweenTextNumber& self) { return self.from; }, &TweenTextNumber::setFrom);
    it.field("to", &TweenTextNumber::to);
    it.field("endStr", &TweenTextNumber::endStr);
    it.property("value", &TweenTextNumber::value, &TweenTextNumber::setValue);
    it.holds(&TweenTextNumber::text_);
}
DORVO_CLASS(TweenTextNumber);

}  // namespace dorvo
