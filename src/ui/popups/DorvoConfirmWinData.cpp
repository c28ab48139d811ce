/*
 * Fills a request for a question dialog with its default template, class and labels, and runs what
 * a pressed button was given. Openers overwrite the defaults they want changed. Both buttons end
 * in the same static call, whose answer tells the dialog whether to close.
 */
#include "ui/popups/DorvoConfirmWinData.h"

#include "config/DorvoLang.h"
#include "config/DorvoVer.h"
#include "engine/object/ClassOf.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {

DorvoConfirmWinData::DorvoConfirmWinData()
    : title_label(DorvoLang::s20), okBtn_label(DorvoLang::s200), noBtn_label(DorvoLang::s21) {
    // The sign becomes part of the window's key, and the manager turns down a dialog whose key
    // doesn't contain "confirmWin".
    setPopSign(DorvoVer::res_v + "gui/global/confirmWin");
    popCls = "ConfirmWin";
    isConfirm = true;
    fromLua = true;
}

bool DorvoConfirmWinData::call(const ConfirmWinCallback& callback, std::int32_t proxyId, const Value& argument) {
    // The callback goes before the proxy id, and only it can keep the dialog open, by returning
    // false. An absent argument is replaced for it, but handed to the script as it is.
    if (callback) return callback(argument.isNone() ? Value("") : argument);
    if (proxyId > 0) DorvoCallLuaTool::callLua("LuaDataProxy.callFunc_confirm", proxyId, argument);
    return true;
}

void DorvoConfirmWinData::describe(ClassOf<DorvoConfirmWinData>& it) {
    it.extends<DorvoPopupwinData>();
    it.constructor();
    it.operation("callOkBtn", &DorvoConfirmWinData::callOkBtn);
    it.operation("callNoBtn", &DorvoConfirmWinData::callNoBtn);
    it.property("info", &DorvoConfirmWinData::info);
    it.property("title_label", &DorvoConfirmWinData::title_label);
    it.property("okBtn_label", &DorvoConfirmWinData::okBtn_label);
    it.property("noBtn_label", &DorvoConfirmWinData::noBtn_label);
    it.property("btnType", &DorvoConfirmWinData::btnType);
    it.property("okBtnClickCall", &DorvoConfirmWinData::okBtnClickCall);
    it.property("noBtnClickCall", &DorvoConfirmWinData::noBtnClickCall);
    it.property("okBtnClickProxyId", &DorvoConfirmWinData::okBtnClickProxyId);
    it.property("noBtnClickProxyId", &DorvoConfirmWinData::noBtnClickProxyId);
    it.property("okBtnArgs", &DorvoConfirmWinData::okBtnArgs);
    it.property("noBtnArgs", &DorvoConfirmWinData::noBtnArgs);
    it.property("type", &DorvoConfirmWinData::type);
}
DORVO_CLASS(DorvoConfirmWinData);

}  // namespace dorvo
