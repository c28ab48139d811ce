#include "engine/script/ScriptLibraries.h"

#include <initializer_list>
#include <lua.hpp>

extern "C" {
#include <lua-cjson.h>
#include <lua-lpeg.h>
}

namespace dorvo {

void preloadLibraries(lua_State* script) {
    lua_getglobal(script, "package");
    lua_getfield(script, -1, "preload");
    for (auto [name, open] : {luaL_Reg{"cjson", luaopen_cjson}, {"lpeg", luaopen_lpeg}}) {
        lua_pushcfunction(script, open);
        lua_setfield(script, -2, name);
    }
    lua_pop(script, 2);
}

}  // namespace dorvo
