#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/object/Error.h"

struct lua_State;

/// What scripts are told of their mistakes. All of it is for the main thread.
namespace dorvo::scriptErrors {

/// The error on top of a stack, with the calls from `level` outwards that led to it. An error that isn't a text says
/// what it is by its `__tostring`.
ScriptError at(lua_State* script, int level);
/// An error goes on through the scripts that called: when `at` meets it again, it is told where it began.
void passOn(const ScriptError& error);

/// The handler of protected calls. What it answers is for `traced`.
int addTrace(lua_State* script);
/// What a call that ran under `addTrace` has left on top of the stack.
ScriptError traced(lua_State* script);

/// Warns, once for each line of a script, that an operation got nil for a function: most likely a misspelled name.
/// `level` is that of the script, counted from the running function.
void warnOfNoFunction(lua_State* script, std::string_view operation, int level);

/// A finalizer runs wherever memory is asked for, also where nobody can catch what it raises. Its errors are logged.
void guardFinalizers(lua_State* script);

/// Where an operation may still begin. Above every frame until the thread's stack has been measured.
inline constinit thread_local std::uintptr_t lowestFrame = UINTPTR_MAX;
void measureStack();
/// Fails with a `ScriptError` when little of the native stack is left. LuaJIT doesn't look after that: a script that
/// calls itself through `string.gsub`, `table.sort` or coroutines uses it up.
inline void requireStack() {
    if (reinterpret_cast<std::uintptr_t>(__builtin_frame_address(0)) < lowestFrame) measureStack();
}
/// Lets that error leave `coroutine.wrap` as it is.
void guardCoroutines(lua_State* script);

/// Counts a way from native code into a script while it lives. Scripts and operations that call each other without end
/// would use up the native stack before Lua notices: this fails with a `ScriptError` first.
class Nesting {
public:
    Nesting();
    ~Nesting();
    Nesting(const Nesting&) = delete;
};

}  // namespace dorvo::scriptErrors
