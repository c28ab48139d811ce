/*
 * Derives the names and keys of a request to open a window from its template's path, and collects
 * the atlases and XML names it needs. The path is set through setPopSign, which fills in bindScene
 * too; the key is computed at each call and changes with popTot.
 */
#include "ui/popups/DorvoPopupwinData.h"

#include <algorithm>

#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

// Searches the whole list rather than using a set, because the atlases are loaded in the order in
// which they were added.
void addOnce(std::vector<std::string>& names, const std::string& name) {
    if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
}

}  // namespace

void DorvoPopupwinData::setPopSign(const std::string& sign) {
    popSign_ = sign;
    // "gui/global/confirmWin" gives "confirmWin". Without a slash rfind returns npos, and npos + 1
    // is 0, so the whole sign is taken.
    bindScene = sign.substr(sign.rfind('/') + 1);
}

std::string DorvoPopupwinData::popSignTot() const {
    // The sign "gui/a" stays "gui/a" at -1 and becomes "gui/a#0" at 0, so 0 is a number like the
    // others.
    return popTot < 0 ? popSign_ : popSign_ + "#" + std::to_string(popTot);
}

void DorvoPopupwinData::addAtlas(const std::string& atlas) { addOnce(popAtlas, atlas); }
void DorvoPopupwinData::addXML(const std::string& name) { addOnce(popXML, name); }

void DorvoPopupwinData::describe(ClassOf<DorvoPopupwinData>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("addAtlas", &DorvoPopupwinData::addAtlas);
    it.operation("addXML", &DorvoPopupwinData::addXML);
    it.operation("getLoadTotal", &DorvoPopupwinData::getLoadTotal);
    it.property("popSign", &DorvoPopupwinData::popSign, &DorvoPopupwinData::setPopSign);
    it.property("popSignTot", &DorvoPopupwinData::popSignTot);
    // Both accessors are virtual, so a DorvoConfirmWinData still answers 20000 after a script has
    // set another order.
    it.property("sortOrder", &DorvoPopupwinData::sortOrder, &DorvoPopupwinData::setSortOrder);
    it.property("bindScene", &DorvoPopupwinData::bindScene);
    it.property("popCls", &DorvoPopupwinData::popCls);
    it.property("popTot", &DorvoPopupwinData::popTot);
    it.property("popId", &DorvoPopupwinData::popId);
    it.property("isConfirm", &DorvoPopupwinData::isConfirm);
    it.property("isTop", &DorvoPopupwinData::isTop);
    it.property("popAtlas", &DorvoPopupwinData::popAtlas);
    it.property("loadingPopAtlas", &DorvoPopupwinData::loadingPopAtlas);
    it.property("popXML", &DorvoPopupwinData::popXML);
    it.property("checkURLBool", &DorvoPopupwinData::checkURLBool);
    it.property("forceUserResouces", &DorvoPopupwinData::forceUserResouces);
    it.property("dataCallback", &DorvoPopupwinData::dataCallback);
    it.property("dataProxyId", &DorvoPopupwinData::dataProxyId);
    it.property("data", &DorvoPopupwinData::data);
    it.property("data2", &DorvoPopupwinData::data2);
    it.property("startTime", &DorvoPopupwinData::startTime);
    it.property("showNPC", &DorvoPopupwinData::showNPC);
    it.property("fromLua", &DorvoPopupwinData::fromLua);
}
DORVO_CLASS(DorvoPopupwinData);

}  // namespace dorvo
