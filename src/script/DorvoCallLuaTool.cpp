/*
 * Gives script calls the active state, or none before initialisation, without a host, or after
 * quit.
 */
#include "script/DorvoCallLuaTool.h"

#include "app/DorvoGame.h"
#include "config/DorvoEngConfig.h"
#include "script/LuaScriptMgr.h"

namespace dorvo {

ScriptState* DorvoCallLuaTool::scripts() {
    if (!DorvoEngConfig::luaInit || !LuaScriptMgr::Instance || DorvoGame::quited) return nullptr;
    return LuaScriptMgr::Instance->active();
}

}  // namespace dorvo
