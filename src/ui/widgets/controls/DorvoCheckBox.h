#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoCheckGroup;
class Text;
class Toggle;

/// A check box: the toggle on its object, and the text "Label" below it. It belongs to the `DorvoCheckGroup` that
/// stands beside its toggle's group.
///
/// A click sends "onChangeEvent" with the state. What code sets sends nothing.
class DorvoCheckBox : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoCheckBox>& it);

    bool selected() const;
    /// The others of its group go off.
    void setSelected(bool selected) override;
    /// For its group: the others aren't asked.
    void _groupCallSelect(bool selected);

    std::string label() const;
    void setLabel(const std::string& label);
    Ref<DorvoCheckGroup> getGroup();

    static inline bool flag1 = true;  // the object of the mark is active only while the box is on

protected:
    void myAwake() override;

private:
    void showMark(bool on);
    void onClicked(BaseEventData&);

    WidgetPart<Toggle> toggle{this};
    WidgetPart<Text> labelText{this, "Label"};
    Ref<DorvoCheckGroup> group_;
    std::string label_;      // while there is no text to show it
    bool selected_ = false;  // what it begins with, whatever its toggle says
};

}  // namespace dorvo
