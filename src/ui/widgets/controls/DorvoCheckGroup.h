#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoCheckBox;
class ToggleGroup;

/// Check boxes of which one is chosen: those of the toggle group on its object.
///
/// When a click switches one on it sends "onChangeEvent", whose target is that box.
class DorvoCheckGroup : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoCheckGroup>& it);

    /// Whether the player may switch off the chosen one, as it was set last.
    bool allowSwitchOff() const { return allowSwitchOff_; }
    void setAllowSwitchOff(bool allow);
    /// Each box calls it for itself.
    void addGroupItem(const Ref<DorvoCheckBox>& box);
    /// Sends nothing.
    void closeAllCB();

protected:
    void myAwake() override;

private:
    void onBoxChanged(DorvoEvent& event);

    WidgetPart<ToggleGroup> group{this};
    std::vector<Ref<DorvoCheckBox>> boxes_;
    bool allowSwitchOff_ = false;
};

}  // namespace dorvo
