/*
 * Calls one Lua function from C++ and reads its single answer. A constructor puts the trace
 * handler and the function on the Lua stack, `push` adds the arguments in order, `run` makes the
 * call, and the readers look at the answer on top. The destructor brings the stack back to its old
 * height. Without an open state or a function that can be found, `script_` isn't set, and nothing
 * may be pushed or run.
 */
#include "engine/script/ScriptCall.h"

#include <cmath>
#include <lua.hpp>

#include "engine/object/ClassOf.h"
#include "engine/script/ScriptErrors.h"
#include "engine/script/ScriptState.h"

namespace dorvo {

ScriptCall::ScriptCall(ScriptState* state, std::string_view dottedName) {
    lua_State* script = state ? state->handle() : nullptr;
    if (!script) return;
    use_.emplace(*state);
    top_ = lua_gettop(script);
    lua_rawgeti(script, LUA_REGISTRYINDEX, ScriptState::traceSlot);
    name_ = state->pushFunction(dottedName);
    if (name_.empty()) {
        // The destructor cleans up only where `script_` is set, so a failed lookup has to restore
        // the stack here.
        lua_settop(script, top_);
        use_.reset();
        return;
    }
    function_ = lua_gettop(script);
    script_ = script;
}

ScriptCall::ScriptCall(const ScriptFunction& function) : name_("the function") {
    if (!function.isOpen()) return;
    script_ = function.state()->handle();
    top_ = lua_gettop(script_);
    lua_rawgeti(script_, LUA_REGISTRYINDEX, ScriptState::traceSlot);
    function.push(script_);
    function_ = top_ + 2;
    use_.emplace(*function.state());
}

ScriptCall::~ScriptCall() {
    if (script_) lua_settop(script_, top_);
}

void ScriptCall::push(std::nullptr_t) { lua_pushnil(script_); }
void ScriptCall::push(bool value) { lua_pushboolean(script_, value); }
void ScriptCall::push(double value) { lua_pushnumber(script_, value); }
void ScriptCall::push(std::string_view text) { lua_pushlstring(script_, text.data(), text.size()); }
void ScriptCall::push(const char* text) { lua_pushstring(script_, text); }
void ScriptCall::push(const std::optional<std::string>& text) {
    if (text)
        push(*text);
    else
        push(nullptr);
}
void ScriptCall::push(const Value& value) { ScriptState::push(script_, value); }
void ScriptCall::push(const Arguments& values) { push(create<List>(std::vector<Value>(values))); }
void ScriptCall::push(Object* object) { ScriptState::pushObject(script_, object); }

// All that lies above the function counts as arguments: with `top_` 3, the handler is at 4 and the
// function at 5, so a stack height of 7 means two arguments.
void ScriptCall::run() {
    scriptErrors::Nesting nesting;
    if (lua_pcall(script_, lua_gettop(script_) - function_, 1, top_ + 1) != 0) throw scriptErrors::traced(script_);
}

void ScriptCall::fail(std::string_view wanted) const {
    throw ScriptError(std::string(name_) + " must answer a " + std::string(wanted) + ", not " +
                      luaL_typename(script_, -1));
}

Value ScriptCall::value() const { return ScriptState::read(script_, -1); }

bool ScriptCall::flag() const {
    if (!lua_isboolean(script_, -1)) fail("boolean");
    return lua_toboolean(script_, -1);
}

std::optional<std::string> ScriptCall::text() const {
    if (lua_isnil(script_, -1)) return std::nullopt;
    // Lua counts its own numbers as strings here. The second test lets in large whole numbers,
    // which are values of another kind.
    if (!lua_isstring(script_, -1) && !value().isNumber()) fail("string");
    return ScriptState::textAt(script_, -1);
}

double ScriptCall::number() const {
    double number = lua_tonumber(script_, -1);
    // Lua answers 0 for what it can't convert, so only a 0 needs the check. The string "12" passes
    // as 12.
    if (number == 0 && !lua_isnumber(script_, -1)) fail("number");
    return number;
}

std::int32_t ScriptCall::int32() const {
    double number = this->number();
    // The cast cuts off the fraction, so -2.7 gives -2. NaN fails the comparison and is left to
    // `Value`, as are numbers out of range.
    return std::abs(number) < INT32_MAX ? static_cast<std::int32_t>(number) : Value(number).int32();
}

std::int64_t ScriptCall::int64() const {
    Value whole = value();  // large ones are values of their own kind
    return whole.isNumber() ? whole.int64() : Value(number()).int64();
}

float ScriptCall::single() const {
    float number = static_cast<float>(this->number());
    return std::isnan(number) ? 0 : number;
}

// Nil gives null, but an object of another class is an error.
Ref<Object> ScriptCall::object(const ClassInfo& wanted) const {
    if (lua_isnil(script_, -1)) return nullptr;
    Object* object = ScriptState::objectAt(script_, -1);
    if (!object || !object->classInfo().isA(wanted)) fail(wanted.name);
    return Ref<Object>(object);
}

}  // namespace dorvo
