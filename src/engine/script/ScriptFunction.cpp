/*
 * Holds Lua values for native code in slots of the registry, and runs or reads them there. A
 * reference takes its value off the stack and enters itself in its state's `references_`; its
 * destructor gives up both through `forget`. The shared `state_` shows whether the state still
 * exists, so `get`, `entries` and `toList` come back empty once it is closed. Table methods push
 * the table, work above it and then pop what they pushed.
 */
#include "engine/script/ScriptFunction.h"

#include <cmath>
#include <lua.hpp>

#include "engine/object/ClassOf.h"
#include "engine/script/ScriptCall.h"
#include "engine/script/ScriptState.h"

namespace dorvo {

ScriptReference::ScriptReference(lua_State* script)
    : state_(ScriptState::of(script).self_), identity_(lua_topointer(script, -1)) {
    (*state_)->references_.emplace(identity_, this);
    // `luaL_ref` pops the value, so its address had to be taken before, in the initializers.
    reference_ = luaL_ref(script, LUA_REGISTRYINDEX);
}

ScriptReference::~ScriptReference() {
    if (*state_) (*state_)->forget(identity_, reference_);
}

bool ScriptReference::isOpen() const { return *state_ && (*state_)->handle(); }
ScriptState* ScriptReference::state() const { return *state_; }

void ScriptReference::push(lua_State* script) const {
    // A reference means something only in the state that it came from.
    if (isOpen() && &ScriptState::of(script) == *state_)
        lua_rawgeti(script, LUA_REGISTRYINDEX, reference_);
    else
        lua_pushnil(script);
}

Value ScriptFunction::call(const std::vector<Value>& arguments) const {
    ScriptCall call(*this);
    if (!call) return {};
    for (const Value& argument : arguments) call.push(argument);
    call.run();
    return call.value();
}

Ref<ScriptFunction> ScriptFunction::bind(const Ref<ScriptFunction>& function, const std::optional<Value>& self) {
    if (!self || !function || !function->isOpen()) return function;
    lua_State* script = function->state()->handle();
    // This slot holds a function that makes the callback out of `function` and `self`, in that
    // order. Without a `self`, the function is its own callback.
    lua_rawgeti(script, LUA_REGISTRYINDEX, ScriptState::bindSlot);
    function->push(script);
    ScriptState::push(script, *self);
    lua_call(script, 2, 1);
    Ref<ScriptFunction> bound = ScriptState::read(script, -1).as<ScriptFunction>();
    lua_pop(script, 1);
    return bound;
}

Value callScriptFunction(const Ref<ScriptFunction>& function, const std::vector<Value>& arguments) {
    return function->call(arguments);
}

Ref<ScriptTable> ScriptTable::make(const ScriptState& state) {
    lua_State* script = state.handle();
    if (!script) return nullptr;
    lua_newtable(script);
    return create<ScriptTable>(script);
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
    // Lua refuses nil as a key with an error, so such an entry is dropped before anything is
    // pushed.
    if (!isOpen() || key.isNone()) return;
    lua_State* script = state()->handle();
    push(script);
    ScriptState::push(script, key);
    ScriptState::push(script, value);
    lua_rawset(script, -3);
    lua_pop(script, 1);
}

std::int16_t ScriptTable::int16(const Value& key) const {
    Value value = get(key);
    // What is no number reads as NAN, which fails both comparisons, so the negated test refuses
    // it; `number < INT16_MIN || number > INT16_MAX` would let it through. Fractions are cut: 2.9
    // becomes 2.
    double number = value.real(NAN);
    if (!(number >= INT16_MIN && number <= INT16_MAX))
        throw ScriptError(key.toText() + " = " + value.toText() + " is no number from -32768 to 32767");
    return static_cast<std::int16_t>(number);
}

std::vector<Value> ScriptTable::keys() const {
    std::vector<Value> keys;
    for (auto& [key, value] : entries()) keys.push_back(std::move(key));
    return keys;
}

std::vector<std::pair<Value, Value>> ScriptTable::entries() const {
    std::vector<std::pair<Value, Value>> entries;
    if (!isOpen()) return entries;
    lua_State* script = state()->handle();
    push(script);
    // `lua_next` takes the old key off and pushes the next one with its value, so each round pops
    // the value alone. At the end only the table is left.
    for (lua_pushnil(script); lua_next(script, -2); lua_pop(script, 1))
        entries.emplace_back(ScriptState::read(script, -2), ScriptState::read(script, -1));
    lua_pop(script, 1);
    return entries;
}

Ref<List> ScriptTable::toList() const {
    Ref<List> list = create<List>();
    if (!isOpen()) return list;
    lua_State* script = state()->handle();
    push(script);
    // The nil that ends the loop is popped as well. For { 5, 6, nil, 8 } the list is 5, 6.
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
    it.name("Callback");
    it.abstract();
    it.function("New", &bind);
}
void ScriptTable::describe(ClassOf<ScriptTable>& it) {
    it.extends<ScriptReference>();
    it.abstract();
}
DORVO_CLASS(ScriptReference);
DORVO_CLASS(ScriptFunction);
DORVO_CLASS(ScriptTable);

}  // namespace dorvo
