#include "ui/popups/DorvoConfirmWin.h"

#include "core/DorvoEventEnum.h"
#include "engine/object/ClassOf.h"
#include "ui/popups/DorvoConfirmWinData.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/DorvoText.h"

namespace dorvo {
namespace {

// A dialog doesn't wait for the render queue: the launch asks its questions before that has a budget.
void write(DorvoText& label, const std::string& text) {
    label.setText(text);
    label.setTextFromQueue();
    label.forceShow();
}

}  // namespace

void DorvoConfirmWin::myAwake() {
    DorvoBehaviour::myAwake();
    popWinData = as<DorvoConfirmWinData>(popWin()->popData);
    if (!popWinData) return LogError("a dialog is opened with a DorvoConfirmWinData");
    write(*txt(), popWinData->info);
    if (popWinData->title_label.empty())
        txtTitle()->forceHide();
    else
        write(*txtTitle(), popWinData->title_label);
    bool onlyOne = popWinData->btnType == 1;
    offer(*okBtn(), popWinData->okBtn_label, !onlyOne, {this, &DorvoConfirmWin::onOkBtnClickHandle});
    offer(*noBtn(), popWinData->noBtn_label, !onlyOne, {this, &DorvoConfirmWin::onNoBtnClickHandle});
    offer(*okBtn2(), popWinData->okBtn_label, onlyOne, {this, &DorvoConfirmWin::onOkBtnClickHandle});
}

void DorvoConfirmWin::offer(DorvoButton& button, const std::string& label, bool offered,
                            const DorvoEvent::EventCallback& onClick) {
    button.sceneObject().setActive(offered);
    button.setLabel(label);
    button.addEventListener(DorvoEventEnum::onClickEvent, onClick);
    button.callMouseEvent();
}

void DorvoConfirmWin::onOkBtnClickHandle(DorvoEvent&) {
    if (popWinData->callOkBtn()) close();
}

void DorvoConfirmWin::onNoBtnClickHandle(DorvoEvent&) {
    if (popWinData->callNoBtn()) close();
}

void DorvoConfirmWin::close() {
    // A callback may have closed it, and opened the next dialog with the same request.
    if (popWin() && !popWin()->hasEnded()) DorvoPopupwinManager::Instance()->_closePopupwin(popWin(), true);
}

void DorvoConfirmWin::describe(ClassOf<DorvoConfirmWin>& it) {
    it.extends<DorvoBehaviour>();
    it.single();
    it.holds(&DorvoConfirmWin::popWinData);
}
DORVO_CLASS(DorvoConfirmWin);

}  // namespace dorvo
