/*
 * Enters the openers of native libraries in Lua's `package.preload`, where `require` looks first,
 * so a library's table is built when a script asks for it. Plain openers go through `preload`,
 * cjson is entered by hand, and either way the stack is left as it was.
 */
#include "engine/script/ScriptLibraries.h"

#include <glm/gtc/quaternion.hpp>
#include <initializer_list>
#include <lua.hpp>

#include "engine/scene/Transform.h"
#include "engine/script/ScriptState.h"

// Their headers lie among those of Lua 5.1, which aren't LuaJIT's.
extern "C" {
int luaopen_lpeg(lua_State* script);
int luaopen_socket_core(lua_State* script);
int luaopen_mime_core(lua_State* script);
}

namespace dorvo {
namespace {

void pushPreloads(lua_State* script) { lua_getfield(script, LUA_REGISTRYINDEX, "_PRELOAD"); }

void preload(lua_State* script, std::initializer_list<luaL_Reg> libraries) {
    pushPreloads(script);
    for (auto [name, open] : libraries) {
        lua_pushcfunction(script, open);
        lua_setfield(script, -2, name);
    }
    lua_pop(script, 1);
}

/// What rotations need beyond their operators: the engine's own mathematics.
int openRotation(lua_State* script) {
    lua_newtable(script);
    ScriptState::addNative(script, "rotation", "fromEulerAngles", &fromEulerAngles);
    ScriptState::addNative(script, "rotation", "toEulerAngles", &toEulerAngles);
    ScriptState::addNative(script, "rotation", "look", &lookRotation);
    // The plus sign makes the lambda a plain function pointer. A `part` of 0 gives `from`, 1 the
    // rotation of `to`.
    ScriptState::addNative(
        script, "rotation", "between",
        +[](Quaternion from, Quaternion to, float part) { return glm::slerp(from, to, part); });
    return 1;
}

}  // namespace

void preloadLibraries(lua_State* script) {
    preload(script, {{"dorvo.rotation", openRotation},
                     {"dorvo.runtime", openRuntime},
                     {"lpeg", luaopen_lpeg},
                     {"protobuf", openProtobuf},
                     {"struct", openStruct}});
    pushPreloads(script);
    // `preload` takes plain C functions, but this opener is a closure that carries its amendments
    // as an upvalue.
    pushJsonOpener(script);
    lua_setfield(script, -2, "cjson");
    lua_pop(script, 1);
}
void preloadSockets(lua_State* script) {
    preload(script, {{"socket.core", luaopen_socket_core}, {"mime.core", luaopen_mime_core}});
}

}  // namespace dorvo
