#pragma once
#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class DorvoComponent;

/// Makes widgets behave like radio buttons: a click selects one, and "onChangeEvent" tells its index.
class CompGroup : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<CompGroup>& it);

    /// From now on the group reports its selection, and it doesn't.
    void add(const Ref<DorvoComponent>& member);
    /// A click on it still arrives, and selects none.
    void remove(const Ref<DorvoComponent>& member);
    /// -1 for none.
    std::int32_t selectedIndex() const { return selectedIndex_; }
    /// Below 0 selects none and sends nothing; an index behind the last is ignored.
    void setSelectedIndex(std::int32_t index);
    /// -1 when it is no member.
    std::int32_t getIndexByChild(const Ref<DorvoComponent>& member) const;
    // These change how members look, and not the index.
    void setAllEnabledFalse();
    void setSelect(const Ref<DorvoComponent>& member);

    std::vector<Ref<DorvoComponent>> ls;
    bool selectEnable = true;    // those that are added now are selected by a click
    bool selectSameEvt = false;  // selecting the selected one does it all again

private:
    void onMemberClick(DorvoEvent& event);

    std::int32_t selectedIndex_ = -1;
};

}  // namespace dorvo
