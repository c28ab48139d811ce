#include "engine/script/ScriptErrors.h"

#include <pthread.h>

#include <cstdint>
#include <lua.hpp>
#include <optional>
#include <set>

#include "engine/log/Log.h"
#include "engine/script/ScriptState.h"

namespace dorvo::scriptErrors {
namespace {

constexpr int deepest = 150;
int depth = 0;
std::optional<ScriptError> passedOn;

/// Only `newproxy` gives scripts something with a finalizer. They see its metatable through a stand-in, which wraps
/// what they write to `__gc`.
constexpr std::string_view wrapFinalizers = R"(
local addTrace, report = ...
local newproxy, getmetatable, setmetatable, xpcall = newproxy, getmetatable, setmetatable, xpcall

local function guarded(finalizer)
    return function(proxy)
        local done, failure = xpcall(finalizer, addTrace, proxy)
        if not done then report(failure) end
    end
end

function _G.newproxy(like)
    local proxy = newproxy(like)
    if like == true then
        local metatable = getmetatable(proxy)
        metatable.__metatable = setmetatable({}, {
            __index = metatable,
            __newindex = function(_, key, value)
                metatable[key] = key == "__gc" and value and guarded(value) or value
            end,
        })
    end
    return proxy
end
)";

/// As the library's, which puts the caller's place before an error, but not for an overflow: through a hundred thousand
/// coroutines those ever longer texts would take gigabytes.
constexpr std::string_view wrapCoroutines = R"lua(
local create, error, resume, type = coroutine.create, error, coroutine.resume, type

local function answer(done, ...)
    if done then return ... end
    local failure = ...
    error(failure, (type(failure) ~= "string" or failure:find("stack overflow$")) and 0 or 2)
end

function coroutine.wrap(body)
    local routine = create(body)
    return function(...) return answer(resume(routine, ...)) end
end
)lua";

int reportFinalizer(lua_State* script) {
    log::exception("finalizer", traced(script));
    return 0;
}

int describeError(lua_State* script) {
    if (luaL_callmeta(script, 1, "__tostring") && lua_isstring(script, -1)) return 1;
    lua_pushfstring(script, "the error is a %s value without __tostring", luaL_typename(script, 1));
    return 1;
}

std::string messageOnTop(lua_State* script) {
    if (lua_isstring(script, -1)) return ScriptState::textAt(script, -1);
    // A coroutine that has failed can't call any more.
    lua_State* caller = lua_status(script) == 0 ? script : ScriptState::of(script).handle();
    if (!caller) return "the error is no text";
    lua_pushvalue(script, -1);
    lua_xmove(script, caller, 1);
    lua_pushcfunction(caller, describeError);
    lua_insert(caller, -2);
    lua_pcall(caller, 1, 1, 0);  // a `__tostring` that fails leaves its own message
    std::string message = ScriptState::textAt(caller, -1);
    lua_pop(caller, 1);
    return message;
}

/// The calls that an inner trace doesn't name yet: it has them all when both come from one coroutine.
std::string joined(const std::string& inner, const std::string& outer) {
    std::size_t firstCall = outer.find('\n');
    if (firstCall == outer.npos) return inner;
    std::string outermost = outer.substr(outer.rfind('\n'));
    return inner.ends_with(outermost) ? inner : inner + outer.substr(firstCall);
}

/// Where this thread's stack ends; it grows downwards. 0 when the system doesn't tell.
std::uintptr_t endOfStack() {
    pthread_attr_t attributes;
    if (pthread_getattr_np(pthread_self(), &attributes) != 0) return 0;
    void* lowest = nullptr;
    std::size_t size = 0;
    pthread_attr_getstack(&attributes, &lowest, &size);
    pthread_attr_destroy(&attributes);
    return reinterpret_cast<std::uintptr_t>(lowest);
}

}  // namespace

ScriptError at(lua_State* script, int level) {
    std::optional<ScriptError> inner = std::exchange(passedOn, std::nullopt);
    std::string message = messageOnTop(script);
    luaL_traceback(script, script, nullptr, level);
    std::string trace = ScriptState::textAt(script, -1);
    lua_pop(script, 1);
    // `coroutine.wrap` puts its own place in front.
    bool isSame = inner && message.ends_with(inner->what());
    return ScriptError(message, isSame ? joined(inner->trace(), trace) : trace);
}

void passOn(const ScriptError& error) {
    if (!error.trace().empty()) passedOn = error;
}

int addTrace(lua_State* script) {
    ScriptError error = at(script, 1);
    lua_createtable(script, 2, 0);
    lua_pushstring(script, error.what());
    lua_rawseti(script, -2, 1);
    lua_pushstring(script, error.trace().c_str());
    lua_rawseti(script, -2, 2);
    return 1;
}

ScriptError traced(lua_State* script) {
    // Out of memory, or an error while the trace was made.
    if (!lua_istable(script, -1)) return ScriptError(ScriptState::textAt(script, -1));
    lua_rawgeti(script, -1, 1);
    lua_rawgeti(script, -2, 2);
    ScriptError error(ScriptState::textAt(script, -2), ScriptState::textAt(script, -1));
    lua_pop(script, 2);
    return error;
}

void warnOfNoFunction(lua_State* script, std::string_view operation, int level) {
    static std::set<std::string> said;
    luaL_where(script, level);
    std::string line = ScriptState::textAt(script, -1) + std::string(operation) + " got nil in place of a function";
    lua_pop(script, 1);
    if (said.insert(line).second) log::warning(line);
}

void guardFinalizers(lua_State* script) {
    luaL_loadbuffer(script, wrapFinalizers.data(), wrapFinalizers.size(), "=guardFinalizers");
    lua_pushcfunction(script, addTrace);
    lua_pushcfunction(script, reportFinalizer);
    lua_call(script, 2, 0);
}

void guardCoroutines(lua_State* script) {
    luaL_loadbuffer(script, wrapCoroutines.data(), wrapCoroutines.size(), "=guardCoroutines");
    lua_call(script, 0, 0);
}

void measureStack() {
    constexpr std::uintptr_t reserve = 256 << 10;  // for the operation itself, and for reporting its error
    if (lowestFrame == UINTPTR_MAX) lowestFrame = endOfStack() + reserve;
    if (reinterpret_cast<std::uintptr_t>(__builtin_frame_address(0)) < lowestFrame) throw ScriptError("stack overflow");
}

Nesting::Nesting() {
    if (depth >= deepest) throw ScriptError("scripts and the operations they use call each other without end");
    ++depth;
}

Nesting::~Nesting() {
    // What has come this far was reported or caught by a script.
    if (--depth == 0) passedOn.reset();
}

}  // namespace dorvo::scriptErrors
