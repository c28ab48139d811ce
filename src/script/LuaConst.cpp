/*
 * Builds the script folders' paths anew on each call, so changes to `looseScripts` or `osDir` take
 * effect at once.
 */
#include "script/LuaConst.h"

#include "engine/files/Folders.h"

namespace dorvo {

std::string LuaConst::luaDir() { return looseScripts.empty() ? Folders::data() + "/luaBuild" : looseScripts; }
std::string LuaConst::zorbexDir() { return Folders::packagedAssets() + "/scripts/dorvo/zorBex"; }
std::string LuaConst::luaResDir() { return Folders::persistentData() + "/" + osDir + "/Lua"; }

}  // namespace dorvo
