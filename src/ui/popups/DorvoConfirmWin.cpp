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

/// A template may lack a part. The dialog then does without it: its mask keeps the player from everything else.
bool isThere(const Ref<DorvoComponent>& part, const std::string& name) {
    if (!part) DorvoDebug::LogError("the dialog has no " + name);
    return part != nullptr;
}

// A dialog doesn't wait for the render queue: the launch asks its questions before that has a budget.

void write(DorvoText& label, const std::string& text) {
    label.setText(text);
    label.setTextFromQueue();
    label.forceShow();
}

/// Whether the player can press it.
bool offer(const Ref<DorvoButton>& button, const std::string& name, const std::string& label, bool offered,
           const DorvoEvent::EventCallback& onClick) {
    if (!isThere(button, name)) return false;
    button->sceneObject().setActive(offered);
    button->setLabel(label);
    button->addEventListener(DorvoEventEnum::onClickEvent, onClick);
    button->callMouseEvent();
    return offered;
}

}  // namespace

void DorvoConfirmWin::myAwake() {
    DorvoBehaviour::myAwake();
    popWinData = as<DorvoConfirmWinData>(popWin()->popData);
    if (!popWinData) return LogError("a dialog is opened with a DorvoConfirmWinData");
    writeTexts();
    if (!offerButtons()) close();
}

void DorvoConfirmWin::writeTexts() {
    if (isThere(txt(), "txt")) write(*txt(), popWinData->info);
    if (!isThere(txtTitle(), "txtTitle")) return;
    if (popWinData->title_label.empty())
        txtTitle()->forceHide();
    else
        write(*txtTitle(), popWinData->title_label);
}

bool DorvoConfirmWin::offerButtons() {
    const DorvoEvent::EventCallback ok(this, &DorvoConfirmWin::onOkBtnClickHandle);
    const DorvoEvent::EventCallback no(this, &DorvoConfirmWin::onNoBtnClickHandle);
    const bool onlyOne = popWinData->btnType == 1;
    bool any = offer(okBtn(), "okBtn", popWinData->okBtn_label, !onlyOne, ok);
    any |= offer(noBtn(), "noBtn", popWinData->noBtn_label, !onlyOne, no);
    any |= offer(okBtn2(), "okBtn2", popWinData->okBtn_label, onlyOne, ok);
    return any;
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
