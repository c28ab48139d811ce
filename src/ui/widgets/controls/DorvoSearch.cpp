/*
 * Joins an input and a button into one component. A click on the button reaches onButtonClicked,
 * which puts the input's text into that same event and dispatches it again from here. Text, hint
 * and label live in the two parts, and the members of this class hold them only while the part is
 * missing.
 */
#include "ui/widgets/controls/DorvoSearch.h"

#include "core/DorvoEventEnum.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/controls/DorvoInput.h"

namespace dorvo {

void DorvoSearch::myAwake() {
    DorvoComponent::myAwake();
    if (btn()) btn()->addEventListener(DorvoEventEnum::onClickEvent, {this, &DorvoSearch::onButtonClicked});
}

std::string DorvoSearch::text() const { return input() ? input()->text() : text_; }

void DorvoSearch::setText(const std::string& text) {
    if (input())
        input()->setText(text);
    else
        text_ = text;
}

std::string DorvoSearch::defaultText() const { return input() ? input()->defaultText() : defaultText_; }

void DorvoSearch::setDefaultText(const std::string& hint) {
    if (input())
        input()->setDefaultText(hint);
    else
        defaultText_ = hint;
}

std::string DorvoSearch::label() const { return btn() ? btn()->label() : label_; }

void DorvoSearch::setLabel(const std::string& label) {
    if (btn())
        btn()->setLabel(label);
    else
        label_ = label;
}

void DorvoSearch::onButtonClicked(DorvoEvent& event) {
    // This writes into the button's own event, so a listener that handles it later finds the text
    // there too.
    event.data = text();
    dispatchEvent(Ref<DorvoEvent>(&event));
}

void DorvoSearch::describe(ClassOf<DorvoSearch>& it) {
    using Absent = std::optional<std::string>;
    it.extends<DorvoComponent>();
    // A missing text from a script becomes an empty one, as do the hint and the label.
    it.property("text", &DorvoSearch::text, +[](DorvoSearch& self, Absent text) { self.setText(text.value_or("")); });
    it.property(
        "defaultText", &DorvoSearch::defaultText,
        +[](DorvoSearch& self, Absent hint) { self.setDefaultText(hint.value_or("")); });
    it.property(
        "label", &DorvoSearch::label, +[](DorvoSearch& self, Absent label) { self.setLabel(label.value_or("")); });
}
DORVO_CLASS(DorvoSearch);

}  // namespace dorvo
