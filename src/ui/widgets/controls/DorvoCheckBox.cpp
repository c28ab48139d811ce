/*
 * Keeps the toggle, the stored state and the mark in step. Code sets the state through
 * `setSelected`, which first has the group switch its boxes off; `_groupCallSelect` does the
 * writing and is also what the group calls, so the two don't call each other in a circle. A click
 * runs the other way: the state is read from the toggle and then sent.
 */
#include "ui/widgets/controls/DorvoCheckBox.h"

#include "core/DorvoEventEnum.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Toggle.h"
#include "engine/ui/controls/ToggleGroup.h"
#include "ui/widgets/controls/DorvoCheckGroup.h"

namespace dorvo {

void DorvoCheckBox::myAwake() {
    DorvoComponent::myAwake();
    _addCallback(EventKind::click, {this, &DorvoCheckBox::onClicked});
    // Gives the toggle the stored state. While `group_` is still unset this closes no other box;
    // the next line finds the group and joins it.
    setSelected(selected_);
    if (Ref<DorvoCheckGroup> group = getGroup()) group->addGroupItem(Ref<DorvoCheckBox>(this));
}

// The group is kept once found. A miss isn't remembered, so the next call looks again.
Ref<DorvoCheckGroup> DorvoCheckBox::getGroup() {
    if (toggle() && toggle()->group() && !group_)
        group_ = Ref<DorvoCheckGroup>(toggle()->group()->sceneObject().get<DorvoCheckGroup>());
    return group_;
}

bool DorvoCheckBox::selected() const { return toggle() ? toggle()->isOn() : selected_; }

void DorvoCheckBox::setSelected(bool selected) {
    forceInit();
    // Must come before this box is switched on, because the group closes this one as well.
    if (selected && group_) group_->closeAllCB();
    _groupCallSelect(selected);
}

void DorvoCheckBox::_groupCallSelect(bool selected) {
    if (toggle()) toggle()->setOn(selected);
    selected_ = selected;
    showMark(selected);
}

void DorvoCheckBox::showMark(bool on) {
    if (flag1 && toggle() && toggle()->mark()) toggle()->mark()->sceneObject().setActive(on);
}

std::string DorvoCheckBox::label() const { return labelText() ? labelText()->text() : label_; }

void DorvoCheckBox::setLabel(const std::string& label) {
    if (labelText())
        labelText()->setText(label);
    else
        label_ = label;
}

/// The toggle has heard the click first, and flipped.
void DorvoCheckBox::onClicked(BaseEventData&) {
    if (hasEnded() || !toggle() || !toggle()->isInteractable()) return;
    selected_ = toggle()->isOn();
    showMark(selected_);
    // Sent last, so that listeners already find the new state and mark.
    sendEvent(DorvoEventEnum::onChangeEvent, selected_);
}

void DorvoCheckBox::describe(ClassOf<DorvoCheckBox>& it) {
    it.extends<DorvoComponent>();
    it.operation("onStart", &DorvoCheckBox::onStart);
    it.field("_checkBox", &DorvoCheckBox::toggle);
    it.field("_text", &DorvoCheckBox::labelText);
    it.field("_checkGroup", &DorvoCheckBox::group_);
    it.field("_selected", &DorvoCheckBox::selected_);
    it.property("selected", &DorvoCheckBox::selected, &DorvoCheckBox::setSelected);
    it.property(
        "label", &DorvoCheckBox::label,
        +[](DorvoCheckBox& self, std::optional<std::string> label) { self.setLabel(label.value_or("")); });
    it.operation("getGroup", &DorvoCheckBox::getGroup);
    it.operation("_groupCallSelect", &DorvoCheckBox::_groupCallSelect);
    it.variable("flag1", &flag1);
}
DORVO_CLASS(DorvoCheckBox);

}  // namespace dorvo
