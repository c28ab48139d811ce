#pragma once
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/controls/TogglePair.h"

namespace dorvo {

/// The buttons "btn1" and "btn2" in one place: a click on either shows the other. It sends nothing; listen to them.
class DorvoToggleButton : public TogglePair<DorvoButton> {
public:
    static void describe(ClassOf<DorvoToggleButton>& it);
    DorvoToggleButton() : TogglePair("btn1", "btn2") {}

protected:
    void myAwake() override;
    void createClickEvent() override {}

private:
    void onFirstClicked(DorvoEvent&) { setToggle(false); }
    void onSecondClicked(DorvoEvent&) { setToggle(true); }
};

}  // namespace dorvo
