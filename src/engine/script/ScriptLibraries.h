#pragma once

struct lua_State;

namespace dorvo {

/// Makes the native libraries ready for `require`: cjson and LPeg. They open at their first use.
void preloadLibraries(lua_State* script);
/// The same for LuaSocket's core and MIME modules, which most scripts have no business with.
void preloadSockets(lua_State* script);

}  // namespace dorvo
