#include "ui/CompGroup.h"

#include <algorithm>

#include "core/DorvoEventEnum.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

void CompGroup::add(const Ref<DorvoComponent>& member) {
    member->disSelectEnabled = false;
    ls.push_back(member);
    if (selectEnable) member->addEventListener(DorvoEventEnum::onClickEvent, {this, &CompGroup::onMemberClick});
}

void CompGroup::remove(const Ref<DorvoComponent>& member) {
    if (std::int32_t index = getIndexByChild(member); index >= 0) ls.erase(ls.begin() + index);
}

std::int32_t CompGroup::getIndexByChild(const Ref<DorvoComponent>& member) const {
    auto found = std::ranges::find(ls, member.behind(), &Ref<DorvoComponent>::behind);
    return found == ls.end() ? -1 : static_cast<std::int32_t>(found - ls.begin());
}

void CompGroup::setSelectedIndex(std::int32_t index) {
    if ((index == selectedIndex_ && !selectSameEvt) || index >= std::ssize(ls)) return;
    selectedIndex_ = index;
    Ref<DorvoComponent> chosen = index >= 0 ? ls[index] : nullptr;  // the members' scripts may change the list
    setAllEnabledFalse();
    if (index < 0) return;
    setSelect(chosen);
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onChangeEvent, index));
}

void CompGroup::setAllEnabledFalse() {
    for (const Ref<DorvoComponent>& member : std::vector(ls))
        if (member) member->setSelected(false);
}

void CompGroup::setSelect(const Ref<DorvoComponent>& member) {
    if (member) member->setSelected(true);
}

void CompGroup::onMemberClick(DorvoEvent& event) {
    setSelectedIndex(getIndexByChild(event.target.as<DorvoComponent>()));
}

void CompGroup::describe(ClassOf<CompGroup>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.operation("add", &CompGroup::add);
    it.operation("remove", &CompGroup::remove);
    it.operation("setSelectedIndex", &CompGroup::setSelectedIndex);
    it.property("selectedIndex", &CompGroup::selectedIndex, &CompGroup::setSelectedIndex);
    it.property("selectEnable", &CompGroup::selectEnable);
    it.property("selectSameEvt", &CompGroup::selectSameEvt);
    it.holds(&CompGroup::ls);
}
DORVO_CLASS(CompGroup);

}  // namespace dorvo
