#include "script/LuaConst.h"

namespace dorvo {

std::string LuaConst::luaDir() { return looseScripts.empty() ? std::string(".") + "/luaBuild" : looseScripts; }
std::string LuaConst::zorbexDir() { return std::string("content") + "/scripts/dorvo/zorBex"; }
std::string LuaConst::luaResDir() { return std::string(".") + "/" + osDir + "/Lua"; }

}  // namespace dorvo
