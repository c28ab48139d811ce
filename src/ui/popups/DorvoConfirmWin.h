#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class DorvoButton;
class DorvoText;

/// Runs a dialog whose opener doesn't: shows what its `DorvoConfirmWinData` says, and closes it when a button has done.
class DorvoConfirmWin : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoConfirmWin>& it);

protected:
    void myAwake() override;

private:
    void writeTexts();
    /// False when the template has none of those that the request asks for.
    bool offerButtons();
    void onOkBtnClickHandle(DorvoEvent&);
    void onNoBtnClickHandle(DorvoEvent&);
    void close();

    WidgetPart<DorvoPopupwin> popWin{this};
    WidgetPart<DorvoText> txt{this, "txt"}, txtTitle{this, "txtTitle"};
    WidgetPart<DorvoButton> okBtn{this, "okBtn"}, noBtn{this, "noBtn"};
    WidgetPart<DorvoButton> okBtn2{this, "okBtn2"};  // where there is only one
    Ref<DorvoConfirmWinData> popWinData;
};

}  // namespace dorvo
