/*
 * Flips a pair of buttons by their own clicks. After the pair's set-up each button present gets a
 * listener: the first sets the toggle to false, the second to true.
 */
#include "ui/widgets/controls/DorvoToggleButton.h"

#include "core/DorvoEventEnum.h"

namespace dorvo {

void DorvoToggleButton::myAwake() {
    TogglePair::myAwake();
    if (btn1()) btn1()->addEventListener(DorvoEventEnum::onClickEvent, {this, &DorvoToggleButton::onFirstClicked});
    if (btn2()) btn2()->addEventListener(DorvoEventEnum::onClickEvent, {this, &DorvoToggleButton::onSecondClicked});
}

void DorvoToggleButton::describe(ClassOf<DorvoToggleButton>& it) { describePair(it); }
DORVO_CLASS(DorvoToggleButton);

}  // namespace dorvo
