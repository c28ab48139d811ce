/*
 * Collects the boxes that join as they wake, and sends an event of its own when one of them
 * reports being switched on. `closeAllCB` reaches the boxes through `_groupCallSelect`, which
 * doesn't call back into the group.
 */
#include "ui/widgets/controls/DorvoCheckGroup.h"

#include <algorithm>

#include "core/DorvoEventEnum.h"
#include "engine/ui/controls/Toggle.h"
#include "engine/ui/controls/ToggleGroup.h"
#include "ui/widgets/controls/DorvoCheckBox.h"

namespace dorvo {

void DorvoCheckGroup::myAwake() {
    DorvoComponent::myAwake();
    if (!group()) return;
    // A box that begins as the chosen one would otherwise take back, when it wakes, what was chosen before that.
    for (const Ref<Toggle>& toggle : group()->toggles())
        if (DorvoCheckBox* box = toggle ? toggle->sceneObject().get<DorvoCheckBox>() : nullptr) box->forceInit();
}

void DorvoCheckGroup::setAllowSwitchOff(bool allow) {
    allowSwitchOff_ = allow;
    // Without a toggle group the setting is only remembered.
    if (group()) group()->allowsOff = allow;
}

void DorvoCheckGroup::addGroupItem(const Ref<DorvoCheckBox>& box) {
    // Waking the group wakes its boxes, and they join in turn. This box may therefore be in the
    // list by the time of the check below.
    forceInit();
    std::erase_if(boxes_, [](const Ref<DorvoCheckBox>& member) { return !member; });
    // A second entry would also mean a second listener, and two events for one click.
    if (!box || std::ranges::find(boxes_, box) != boxes_.end()) return;
    boxes_.push_back(box);
    box->addEventListener(DorvoEventEnum::onChangeEvent, {this, &DorvoCheckGroup::onBoxChanged});
}

void DorvoCheckGroup::closeAllCB() {
    forceInit();
    for (const Ref<DorvoCheckBox>& box : std::vector(boxes_))  // a toggle's listeners may add more
        if (box) box->_groupCallSelect(false);
}

void DorvoCheckGroup::onBoxChanged(DorvoEvent& event) {
    // Boxes going off are not passed on.
    if (!event.data.flag()) return;
    Ref<DorvoEvent> chosen = create<DorvoEvent>(DorvoEventEnum::onChangeEvent, true);
    // Listeners get the box as the target, and so learn which one was chosen.
    chosen->target = event.target;
    dispatchEvent(chosen);
}

void DorvoCheckGroup::describe(ClassOf<DorvoCheckGroup>& it) {
    it.extends<DorvoComponent>();
    it.property("allowSwitchOff", &DorvoCheckGroup::allowSwitchOff, &DorvoCheckGroup::setAllowSwitchOff);
    it.operation("addGroupItem", &DorvoCheckGroup::addGroupItem);
    it.operation("closeAllCB", &DorvoCheckGroup::closeAllCB);
    it.holds(&DorvoCheckGroup::boxes_);
}
DORVO_CLASS(DorvoCheckGroup);

}  // namespace dorvo
