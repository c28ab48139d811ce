#pragma once
#include "ui/popups/DorvoPopupwinData.h"

namespace dorvo {

/// The request to ask the player something. Each button has a callback or a script's proxy id, or just closes the
/// dialog.
class DorvoConfirmWinData : public DorvoPopupwinData {
public:
    static void describe(ClassOf<DorvoConfirmWinData>& it);
    DorvoConfirmWinData();

    /// Always above the other windows.
    std::int32_t sortOrder() const override { return 20000; }

    // Whether the dialog closes.
    bool callOkBtn() const { return call(okBtnClickCall, okBtnClickProxyId, okBtnArgs); }
    bool callNoBtn() const { return call(noBtnClickCall, noBtnClickProxyId, noBtnArgs); }

    std::string info;         // the question
    std::string title_label;  // empty: no title
    std::string okBtn_label, noBtn_label;
    std::int32_t btnType = 0;  // 1: only one button
    ConfirmWinCallback okBtnClickCall, noBtnClickCall;
    std::int32_t okBtnClickProxyId = 0, noBtnClickProxyId = 0;
    Value okBtnArgs, noBtnArgs;
    std::int32_t type = 0;  // for openers

private:
    static bool call(const ConfirmWinCallback& callback, std::int32_t proxyId, const Value& argument);
};

}  // namespace dorvo
