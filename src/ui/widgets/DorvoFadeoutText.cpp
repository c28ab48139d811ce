/*
 * Reveals a text step by step from a repeating interval. `whole_` keeps the full text, because the
 * label holds just the part that shows, and `shown_` counts characters, not bytes. Both setters
 * lead to `readyDraw`, which ends the old interval first so that only one runs.
 */
#include "ui/widgets/DorvoFadeoutText.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/ui/Text.h"

namespace dorvo {

std::string DorvoFadeoutText::text() const { return label()->text(); }

void DorvoFadeoutText::setText(const std::string& text) {
    label()->setText(text);
    // `shown_` stays as it was, so the next tick goes on from the old count.
    whole_ = text;
    readyDraw();
}

void DorvoFadeoutText::setOffsetTimer(float seconds) {
    period_ = seconds;
    if (seconds > 10)
        LogWarning("时间不的大于10秒");
    else
        readyDraw();
}

void DorvoFadeoutText::readyDraw() {
    clearIntervalFunc();
    interval_ = setInterval({this, &DorvoFadeoutText::draw}, period_);
}

void DorvoFadeoutText::clearIntervalFunc() {
    if (interval_ != 0) clearInterval(std::exchange(interval_, 0));
}

void DorvoFadeoutText::clearAllInterval() {
    clearIntervalFunc();
    shown_ = 0;
}

void DorvoFadeoutText::draw(const Arguments&) {
    std::size_t end = 0, taken = 0;
    // With "abc", the counts 0, 1 and 2 take one, two and three characters. At 3 nothing more can
    // be taken, so the count returns to 0 and the label is empty for one tick. `text::next` moves
    // `end` by whole characters, so none is cut.
    for (; taken <= shown_ && end < whole_.size(); ++taken) text::next(whole_, end);
    // A text that is shorter than what showed of the last one has ended too.
    shown_ = taken > shown_ ? taken : 0;
    label()->setText(whole_.substr(0, shown_ > 0 ? end : 0));
}

void DorvoFadeoutText::describe(ClassOf<DorvoFadeoutText>& it) {
    it.extends<DorvoComponent>();
    it.field("timer_f", &DorvoFadeoutText::period_);
    it.field("isFadeout", &DorvoFadeoutText::isFadeout);
    it.property("offsetTimer", &DorvoFadeoutText::offsetTimer, &DorvoFadeoutText::setOffsetTimer);
    it.property(
        "text", &DorvoFadeoutText::text,
        +[](DorvoFadeoutText& self, std::optional<std::string> text) { self.setText(text.value_or("")); });
    it.operation("clearAllInterval", &DorvoFadeoutText::clearAllInterval);
}
DORVO_CLASS(DorvoFadeoutText);

}  // namespace dorvo
