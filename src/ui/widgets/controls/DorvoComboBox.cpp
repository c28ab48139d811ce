/*
 * Joins a drop-down, which counts its options from 0, to callers who count from 1. A choice
 * arrives at onChosen, which keeps the number and dispatches it, while setSelectedIndex goes the
 * other way and sets the drop-down's value. Once the label exists it alone holds the text; value_
 * serves only without it.
 */
#include "ui/widgets/controls/DorvoComboBox.h"

#include "core/DorvoEventEnum.h"
#include "engine/object/Text.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Dropdown.h"

namespace dorvo {

void DorvoComboBox::myAwake() {
    DorvoComponent::myAwake();
    if (dropdown()) dropdown()->onValueChanged().add({this, &DorvoComboBox::onChosen});
}

void DorvoComboBox::setDataProvider(const std::vector<std::string>& options) {
    dataProvider_ = options;
    if (!dropdown()) return;
    dropdown()->close();  // its lines would name the old options and choose the new
    dropdown()->clearOptions();
    dropdown()->setOptions(dataProvider_);
}

void DorvoComboBox::setDataProviderLua(const std::string& options) { setDataProvider(text::split(options, "|")); }

// The drop-down's value 0 reads as 1, and 2 reads as 3.
std::int32_t DorvoComboBox::selectedIndex() const {
    return dropdown() && !dropdown()->options().empty() ? dropdown()->value() + 1 : number_;
}

void DorvoComboBox::setSelectedIndex(std::int32_t number) {
    number_ = number;
    // With three options, 1 to 3 pass and reach the drop-down as 0 to 2, while 0 or 4 leave its
    // choice as it was.
    if (dropdown() && number >= 1 && number <= std::ssize(dropdown()->options())) dropdown()->setValue(number - 1);
}

std::string DorvoComboBox::value() const { return labelText() ? labelText()->text() : value_; }

void DorvoComboBox::setValue(const std::string& value) {
    if (labelText())
        labelText()->setText(value);
    else
        value_ = value;
}

void DorvoComboBox::onChosen(const Value& index) {
    // Choosing the second option brings index 1 and sends 2.
    number_ = index.int32() + 1;
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onChangeEvent, number_));
}

void DorvoComboBox::describe(ClassOf<DorvoComboBox>& it) {
    it.extends<DorvoComponent>();
    it.operation("onStart", &DorvoComboBox::onStart);
    it.field("_textComp", &DorvoComboBox::labelText);
    it.property("dataProvider", &DorvoComboBox::dataProvider, &DorvoComboBox::setDataProvider);
    it.property("selectedIndex", &DorvoComboBox::selectedIndex, &DorvoComboBox::setSelectedIndex);
    // A script may pass no value at all, which clears the text.
    it.property(
        "value", &DorvoComboBox::value,
        +[](DorvoComboBox& self, std::optional<std::string> value) { self.setValue(value.value_or("")); });
    it.operation("setDataProviderLua", &DorvoComboBox::setDataProviderLua);
}
DORVO_CLASS(DorvoComboBox);

}  // namespace dorvo
