/*
 * Hands list items, chat items and scroll bars to named script functions through
 * `DorvoCallLuaTool`, and asks the scripts for service addresses. The two item registrations share
 * one helper and differ in the script function they name. Whether an item is passed on depends on
 * the class name kept in the item itself.
 */
#include "script/DorvoCallLuaFun.h"

#include "script/DorvoCallLuaTool.h"
#include "ui/widgets/DorvoScrollTxtBar.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

bool registerItem(std::string_view function, const Ref<DorvoItemRender>& comp, const std::string& cls,
                  std::int32_t index, const std::string& bindPop, std::int32_t dataPID) {
    if (!comp->itemRendererClassLua.empty()) return false;
    // Stored before the call, so a script that registers the same item again from inside it gets
    // false instead of a second hand-over.
    comp->itemRendererClassLua = cls;
    DorvoCallLuaTool::callLua(function, comp, cls, index, bindPop, dataPID);
    return true;
}

}  // namespace

bool DorvoCallLuaFun::registerItemRendererBehaviour(const Ref<DorvoItemRender>& comp, const std::string& cls,
                                                    std::int32_t datIndex, const std::string& bindPop,
                                                    std::int32_t dataPID) {
    return registerItem("DorvoLuaHooks.registerItemRendererBehaviour", comp, cls, datIndex, bindPop, dataPID);
}

bool DorvoCallLuaFun::registerChatItemRendererBehaviour(const Ref<DorvoItemRender>& comp, const std::string& cls,
                                                        std::int32_t datIndex, const std::string& bindPop,
                                                        std::int32_t dataPID) {
    return registerItem("chatScrollManager.registerChatItemRendererBehaviour", comp, cls, datIndex, bindPop, dataPID);
}

void DorvoCallLuaFun::registerScrollBarBehaviour(const Ref<DorvoScrollTxtBar>& comp, const std::string& cls,
                                                 std::int32_t datIndex) {
    // Nothing is noted on the bar, unlike on an item: a second call with a class name goes to the
    // scripts again.
    if (!cls.empty()) DorvoCallLuaTool::callLua("DorvoLuaHooks.registerToolTipBehaviour", comp, cls, datIndex);
}

std::string DorvoCallLuaFun::getServicesURL(const std::string& key) {
    return DorvoCallLuaTool::callLuaReStr("ServicesLua.getURL2", key).value_or("");
}

}  // namespace dorvo
