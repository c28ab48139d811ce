// What downloaded scripts may not do: the part of `ScriptState` that takes it away.
#include <lua.hpp>

#include "engine/script/ScriptState.h"

namespace dorvo {
namespace {

/// The library's own loaders aren't wrapped but replaced: `debug.getinfo` finds any function while it runs.
constexpr std::string_view takeAway = R"lua(
local compileText, compileFile = ...
local assert, concat, setfenv, type = assert, table.concat, setfenv, type
local ffi = package.loaded.ffi

os.execute, io.popen, package.loadlib, string.dump = nil, nil, nil, nil
for i = #package.loaders, 2, -1 do package.loaders[i] = nil end
for _, name in ipairs { "ffi", "string.buffer", "jit.util", "jit.profile" } do
    package.loaded[name], package.preload[name] = nil, nil
end
for name in pairs(debug) do
    if name ~= "traceback" and name ~= "getinfo" then debug[name] = nil end
end

local function within(globals, chunk, message)
    if not chunk then return nil, message end
    return type(globals) == "table" and setfenv(chunk, globals) or chunk
end
function load(source, name, _, globals)
    if type(source) == "function" then
        local pieces = {}
        for piece in source do
            if piece == "" then break end
            pieces[#pieces + 1] = piece
        end
        source, name = concat(pieces), name or "=(load)"
    end
    return within(globals, compileText(source, name))
end
loadstring = load
function loadfile(path, _, globals) return within(globals, compileFile(path)) end
function dofile(path) return assert(compileFile(path))() end
return ffi
)lua";

/// The chunk, or nil and why there is none.
int answer(lua_State* script, int status) {
    if (status == 0) return 1;
    lua_pushnil(script);
    lua_insert(script, -2);
    return 2;
}

int compileText(lua_State* script) {
    std::size_t length;
    const char* text = luaL_checklstring(script, 1, &length);
    return answer(script, luaL_loadbufferx(script, text, length, luaL_optstring(script, 2, text), "t"));
}

int compileFile(lua_State* script) { return answer(script, luaL_loadfilex(script, luaL_checkstring(script, 1), "t")); }

}  // namespace

void ScriptState::confine() {
    confined_ = true;
    luaL_loadbuffer(script_, takeAway.data(), takeAway.size(), "=confine");
    lua_pushcfunction(script_, compileText);
    lua_pushcfunction(script_, compileFile);
    lua_call(script_, 2, 1);
    // LuaJIT goes on using what this library's table holds, so it must not be collected. No script reaches it here.
    luaL_ref(script_, LUA_REGISTRYINDEX);
}

}  // namespace dorvo
