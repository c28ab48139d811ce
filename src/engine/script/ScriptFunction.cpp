#include "engine/script/ScriptFunction.h"

#include <lua.hpp>

#include "engine/object/ClassOf.h"
#include "engine/script/ScriptState.h"

namespace dorvo {

ScriptReference::ScriptReference(lua_State* script)
    : state_(ScriptState::of(script).self_), identity_(lua_topointer(script, -1)) {
    (*state_)->references_.emplace(identity_, this);
    reference_ = luaL_ref(script, LUA_REGISTRYINDEX);
}

ScriptReference::~ScriptReference() {
    if (!isOpen()) return;
    (*state_)->references_.erase(identity_);
    luaL_unref((*state_)->handle(), LUA_REGISTRYINDEX, reference_);
}

bool ScriptReference::isOpen() const { return *state_ != nullptr; }
ScriptState* ScriptReference::state() const { return *state_; }

void ScriptReference::push(lua_State* script) const {
    // A reference means something only in the state that it came from.
    if (isOpen() && &ScriptState::of(script) == *state_) lua_rawgeti(script, LUA_REGISTRYINDEX, reference_);
    else lua_pushnil(script);
}

Value ScriptFunction::call(const std::vector<Value>& arguments) const {
    if (!isOpen()) return {};
    lua_State* script = state()->handle();
    luaL_checkstack(script, static_cast<int>(arguments.size()) + 8, "arguments");
    push(script);
    for (const Value& argument : arguments) ScriptState::push(script, argument);
    ScriptState::protectedCall(script, static_cast<int>(arguments.size()), 1);
    Value result = ScriptState::read(script, -1);
    lua_pop(script, 1);
    return result;
}

Value callScriptFunction(const Ref<ScriptFunction>& function, const std::vector<Value>& arguments) {
    return function->call(arguments);
}

Value ScriptTable::get(const Value& key) const {
    if (!isOpen()) return {};
    lua_State* script = state()->handle();
    push(script);
    ScriptState::push(script, key);
    lua_rawget(script, -2);
    Value value = ScriptState::read(script, -1);
    lua_pop(script, 2);
    return value;
}

void ScriptTable::set(const Value& key, const Value& value) const {
    if (!isOpen() || key.isNone()) return;
    lua_State* script = state()->handle();
    push(script);
    ScriptState::push(script, key);
    ScriptState::push(script, value);
    lua_rawset(script, -3);
    lua_pop(script, 1);
}

std::vector<Value> ScriptTable::keys() const {
    std::vector<Value> keys;
    if (!isOpen()) return keys;
    lua_State* script = state()->handle();
    push(script);
    for (lua_pushnil(script); lua_next(script, -2); lua_pop(script, 1)) keys.push_back(ScriptState::read(script, -2));
    lua_pop(script, 1);
    return keys;
}

Ref<List> ScriptTable::toList() const {
    Ref<List> list = create<List>();
    if (!isOpen()) return list;
    lua_State* script = state()->handle();
    push(script);
    for (int i = 1;; ++i) {
        lua_rawgeti(script, -1, i);
        bool end = lua_isnil(script, -1);
        if (!end) list->items.push_back(ScriptState::read(script, -1));
        lua_pop(script, 1);
        if (end) break;
    }
    lua_pop(script, 1);
    return list;
}

void ScriptReference::describe(ClassOf<ScriptReference>& it) {
    it.extends<Object>();
    it.abstract();
}
void ScriptFunction::describe(ClassOf<ScriptFunction>& it) {
    it.extends<ScriptReference>();
    it.abstract();
}
void ScriptTable::describe(ClassOf<ScriptTable>& it) {
    it.extends<ScriptReference>();
    it.abstract();
}

}  // namespace dorvo
