/*
 * Seeds a script state's random numbers from the engine's generator and, in a stepped run only,
 * hands `now` and `clock` to a Lua chunk that replaces the time functions of `os`.
 */
#include "engine/script/ScriptClock.h"

#include <lua.hpp>
#include <string_view>

#include "engine/time/Clock.h"

namespace dorvo {
namespace {

// The library's `time` and `date` stay in locals, because a given `when` is still theirs to
// handle.
constexpr std::string_view follow = R"(
local now, clock = ...
local time, date = os.time, os.date
os.clock = clock
os.time = function(when)
    if when then return time(when) end
    return now()
end
os.date = function(format, when) return date(format or "%c", when or now()) end
)";

int now(lua_State* script) {
    // A tick count equal to `ticksIn1970` gives 0, where `os.time` starts.
    std::int64_t seconds = (Clock::utcTicks() - Clock::ticksIn1970) / Clock::ticksPerSecond;
    lua_pushinteger(script, static_cast<lua_Integer>(seconds));
    return 1;
}
int clock(lua_State* script) {
    lua_pushnumber(script, Clock::realTime());
    return 1;
}

}  // namespace

void followClock(lua_State* script) {
    lua_getglobal(script, "math");
    lua_getfield(script, -1, "randomseed");
    lua_pushinteger(script, Random::whole(0, INT32_MAX));
    lua_call(script, 1, 0);
    lua_pop(script, 1);
    if (!Clock::isStepped()) return;
    if (luaL_loadbuffer(script, follow.data(), follow.size(), "=followClock")) return lua_pop(script, 1);
    lua_pushcfunction(script, now);
    lua_pushcfunction(script, clock);
    lua_call(script, 2, 0);
}

}  // namespace dorvo
