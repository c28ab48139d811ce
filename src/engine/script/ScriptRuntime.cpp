/*
 * Gives scripts a table of C functions for listing the classes, asking whether an object is
 * destroyed, and reporting errors and traces. openRuntime builds a new table on each call and
 * leaves it on the stack. The functions take their arguments from the Lua stack and hand the work
 * to ScriptState, scriptErrors or the log.
 */
#include <lua.hpp>

#include "engine/log/Log.h"
#include "engine/script/ScriptErrors.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptState.h"

namespace dorvo {
namespace {

int offerClasses(lua_State* script) {
    ScriptState::of(script).pushAllClasses(script);
    return 1;
}

int isDestroyed(lua_State* script) {
    // A value that is no handle gives null, so it counts as not destroyed instead of raising an
    // error.
    const Object* object = ScriptState::objectAt(script, 1);
    lua_pushboolean(script, object && object->isDestroyed());
    return 1;
}

int report(lua_State* script) {
    // Leaves exactly two slots: the message and, on top, the second argument, or nil if the script
    // gave none.
    lua_settop(script, 2);
    log::exception(luaL_checkstring(script, 1), scriptErrors::traced(script));
    return 0;
}

int keepTrace(lua_State* script) {
    lua_settop(script, 1);
    lua_pushvalue(script, 1);  // reading it may turn a number into a text
    scriptErrors::passOn(scriptErrors::at(script, 1));
    lua_pop(script, 1);
    return 1;
}

int warnOfNoFunction(lua_State* script) {
    scriptErrors::warnOfNoFunction(script, luaL_checkstring(script, 1), 2);
    return 0;
}

}  // namespace

int openRuntime(lua_State* script) {
    static constexpr luaL_Reg functions[] = {{"offerClasses", offerClasses},
                                             {"isDestroyed", isDestroyed},
                                             {"addTrace", scriptErrors::addTrace},
                                             {"report", report},
                                             {"keepTrace", keepTrace},
                                             {"warnOfNoFunction", warnOfNoFunction},
                                             {}};
    lua_newtable(script);
    luaL_setfuncs(script, functions, 0);
    return 1;
}

}  // namespace dorvo
