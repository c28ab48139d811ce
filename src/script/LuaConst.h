#pragma once
#include <string>

namespace dorvo {

/// Where development builds find their scripts, and switches for script developers.
class LuaConst {
public:
    /// The folder of the loose scripts, with GameMain.lua in it.
    static std::string luaDir();
    /// The runtime's own scripts: the bootstrap script and the value types.
    static std::string zorbexDir();
    static std::string luaResDir();
    /// The remote script debugger's folder.
    static std::string zbsDir() { return luaResDir() + "/mobdebug/"; }

    static inline std::string looseScripts;  // in place of the folder "luaBuild" beside the program's data
    static inline std::string osDir = "Android";
    static inline bool openLuaSocket = false;
    static inline bool openLuaDebugger = false;
};

}  // namespace dorvo
