/*
 * Owns one Lua state and carries values between C++ and its stack. The constructor fills fixed
 * registry slots with small Lua helpers and the metatables of the value types, which push, read
 * and the lookup of dotted names use later. push writes a Value to the stack; read goes the other
 * way and wraps functions and tables in reference objects, found again by address in references_.
 * Whether the state can end now or has to wait depends on lent_, closing_ and uses_ together.
 */
#include "engine/script/ScriptState.h"

#include <cmath>
#include <lua.hpp>

#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/script/ScriptCall.h"
#include "engine/script/ScriptClock.h"
#include "engine/script/ScriptErrors.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptWeight.h"

namespace dorvo {
namespace {

// Both tables and the order of Value's kinds from vector2 on have to agree, because push and
// readValueType use one index for all of them: Color is 4, with its metatable at valueTypesSlot +
// 4. Unused field places are null and end the loops early.
constexpr int valueTypes = 6;
constexpr const char* valueTypeNames[valueTypes] = {"Vector2", "Vector3", "Vector4", "Quaternion", "Color", "Rect"};
constexpr const char* valueTypeFields[valueTypes][4] = {{"x", "y"},           {"x", "y", "z"},
                                                        {"x", "y", "z", "w"}, {"x", "y", "z", "w"},
                                                        {"r", "g", "b", "a"}, {"x", "y", "width", "height"}};
constexpr int cdataType = 10;
constexpr std::int64_t exactWhole = std::int64_t(1) << 53;  // up to here a number keeps all digits

// Each answers the function that is kept. None looks at a global while it runs: those belong to the game.
constexpr std::string_view makeInt64 = R"(
return function(high, low) return high * 4294967296LL + low end
)";
// The upper half comes out as a signed 32-bit number and the lower half unsigned, so that high *
// 2^32 + low gives the value again: -1 splits into -1 and 4294967295.
constexpr std::string_view splitInt64 = R"(
local band, rshift, tobit, tonumber = bit.band, bit.rshift, bit.tobit, tonumber
return function(value) return tobit(rshift(value, 32)), tonumber(band(value, 0xFFFFFFFFLL)) end
)";
/// The same function with the same table is the same function again, as long as somebody holds it.
constexpr std::string_view bind = R"(
local setmetatable = setmetatable
local bound = setmetatable({}, { __mode = "k" })
return function(called, self)
    local methods = bound[called]
    if not methods then
        methods = setmetatable({}, { __mode = "kv" })
        bound[called] = methods
    end
    local method = methods[self]
    if not method then
        method = function(...) return called(self, ...) end
        methods[self] = method
    end
    return method
end
)";
/// What a table has by `__index`, as those of class libraries do. One that also answers to `_G` finds the globals, or
/// makes something up for every name: it has none of its own.
constexpr std::string_view inherit = R"(
local pcall = pcall
local function read(table, key) return table[key] end
return function(table, key)
    local answers, anything = pcall(read, table, "_G")
    if not answers or anything == nil then return table[key] end
end
)";

/// An error outside of every protected call, such as no memory for an argument, would end the program.
int panic(lua_State* script) { throw ScriptError(ScriptState::textAt(script, -1)); }

}  // namespace

std::string ScriptState::textAt(lua_State* script, int index) {
    int type = lua_type(script, index);
    if (type == LUA_TNUMBER || type == cdataType) {
        // An id of 15 digits would be "1e+14" to Lua.
        Value number = read(script, index);
        double real = number.real();
        if (number.kind() == Value::Kind::int64) return number.toText();
        if (std::abs(real) <= exactWhole && real == std::trunc(real)) return text::of(static_cast<std::int64_t>(real));
    }
    // Fractions and numbers past 2^53 get Lua's own spelling. lua_tolstring turns the stack slot
    // itself into a string, so a caller that still needs the number there, such as a key for
    // lua_next, has to pass a copy.
    std::size_t length = 0;
    const char* text = lua_tolstring(script, index, &length);
    return text ? std::string(text, length) : std::string();
}

ScriptState::ScriptState() : script_(luaL_newstate()) {
    if (!script_) throw Error("no memory for a script state");
    self_ = std::make_shared<ScriptState*>(this);
    lua_atpanic(script_, panic);
    luaL_openlibs(script_);

    lua_pushlightuserdata(script_, this);
    lua_rawseti(script_, LUA_REGISTRYINDEX, stateSlot);
    lua_pushcfunction(script_, scriptErrors::addTrace);
    lua_rawseti(script_, LUA_REGISTRYINDEX, traceSlot);
    keep(makeInt64Slot, makeInt64, "=makeInt64");
    keep(splitInt64Slot, splitInt64, "=splitInt64");
    // The cache inside holds its methods weakly. A bound method refers to its function and its
    // table, so a strong entry would keep all three alive for good.
    keep(bindSlot, bind, "=bind");
    keep(inheritSlot, inherit, "=inherit");
    prepareClasses();
    // Each table is a metatable and its own __index, so what scripts add to the global becomes a
    // method of the values. The registry entry keeps the table alive even if a script overwrites
    // the global; otherwise the address in valueTypes_ could come to belong to another table. The
    // six take slots 11 to 16, so valueTypesSlot has to stay last in the enum.
    for (int i = 0; i < valueTypes; ++i) {  // their operators are scripts
        lua_newtable(script_);
        lua_pushvalue(script_, -1);
        lua_setfield(script_, -2, "__index");
        valueTypes_[i] = lua_topointer(script_, -1);
        lua_pushvalue(script_, -1);
        lua_setglobal(script_, valueTypeNames[i]);
        lua_rawseti(script_, LUA_REGISTRYINDEX, valueTypesSlot + i);
    }
    preloadLibraries(script_);
    followClock(script_);
    scriptErrors::guardFinalizers(script_);
    scriptErrors::guardCoroutines(script_);
    // Listed last: if a step above throws, the destructor doesn't run and nothing would take the
    // entry out again.
    all_.push_back(this);
}

ScriptState::~ScriptState() {
    std::erase(all_, this);
    lent_ = false;  // no worker holds it any more
    close();
}

void ScriptState::keep(Slot slot, std::string_view chunk, const char* name) {
    if (luaL_loadbuffer(script_, chunk.data(), chunk.size(), name) || lua_pcall(script_, 0, 1, 0))
        throw Error(textAt(script_, -1));
    lua_rawseti(script_, LUA_REGISTRYINDEX, slot);
}

void ScriptState::close() {
    // Set before the checks, so that handle() answers null from now on even when the end itself
    // has to wait. The last Use or takeBack then calls close again. Once the state has ended,
    // script_ is null and a further call does nothing.
    closing_ = true;
    if (!script_ || lent_ || uses_ > 0) return;
    *self_ = nullptr;  // references find no state from now on
    references_.clear();
    ending_ = true;
    lua_close(std::exchange(script_, nullptr));
    ending_ = false;
}

void ScriptState::lend() {
    if (!script_ || lent_) return;
    if (uses_ > 0) throw Error("a script state can't be lent while its scripts run");
    // A collection on the worker would run finalizers there, so automatic collection stays off
    // until takeBack.
    lua_gc(script_, LUA_GCSTOP, 0);
    lent_ = true;
}

void ScriptState::takeBack() {
    // lent_ has to be false before the rest: otherwise close would return early and forget would
    // only queue each entry again. If the state was closed meanwhile, the queued references need
    // no release of their own, since they go with it.
    if (!std::exchange(lent_, false)) return;
    if (closing_) return close();
    for (auto [identity, reference] : std::exchange(forgotten_, {})) forget(identity, reference);
    lua_gc(script_, LUA_GCRESTART, 0);
}

void ScriptState::forget(const void* identity, int reference) {
    if (lent_) {
        forgotten_.emplace_back(identity, reference);
        return;
    }
    // The registry reference kept the value alive and its address from being used again. Without
    // it the address proves nothing, so the map entry has to go too.
    references_.erase(identity);
    luaL_unref(script_, LUA_REGISTRYINDEX, reference);
}

ScriptState& ScriptState::of(lua_State* script) {
    lua_rawgeti(script, LUA_REGISTRYINDEX, stateSlot);
    auto* state = static_cast<ScriptState*>(lua_touserdata(script, -1));
    lua_pop(script, 1);
    return *state;
}

// Values --------------------------------------------------------------------------------------------------------------

void ScriptState::push(lua_State* script, const Value& value) {
    using K = Value::Kind;
    switch (value.kind()) {
        case K::none: return lua_pushnil(script);
        case K::flag: return lua_pushboolean(script, value.flag());
        case K::int32:
        case K::single:
        case K::real: return lua_pushnumber(script, value.real());
        case K::int64: {
            std::int64_t whole = value.int64();
            if (whole >= -exactWhole && whole <= exactWhole) return lua_pushnumber(script, static_cast<double>(whole));
            // Past 2^53 a double would lose digits, so the value becomes a 64-bit cdata, handed
            // over in halves that a double holds exactly. The shift keeps the sign and the mask
            // gives a low half from 0 to 4294967295: -9007199254740993 goes as -2097153 and
            // 4294967295.
            lua_rawgeti(script, LUA_REGISTRYINDEX, makeInt64Slot);
            lua_pushnumber(script, static_cast<double>(whole >> 32));
            lua_pushnumber(script, static_cast<double>(whole & 0xFFFFFFFF));
            return lua_call(script, 2, 1);
        }
        case K::text: return lua_pushlstring(script, value.text().data(), value.text().size());
        case K::bytes: return lua_pushlstring(script, view(value.bytes()).data(), value.bytes().size());
        case K::object: return pushObject(script, value.object().behind());
        default: break;
    }
    int type = static_cast<int>(value.kind()) - static_cast<int>(K::vector2);
    Vector4 parts = value.vector4();
    lua_createtable(script, 0, 4);
    for (int i = 0; i < 4 && valueTypeFields[type][i]; ++i) {
        lua_pushnumber(script, parts[i]);
        lua_setfield(script, -2, valueTypeFields[type][i]);
    }
    lua_rawgeti(script, LUA_REGISTRYINDEX, valueTypesSlot + type);
    lua_setmetatable(script, -2);
}

/// A table of one of the small value types; none for any other table.
Value ScriptState::readValueType(lua_State* script, int index) const {
    if (!lua_getmetatable(script, index)) return {};
    const void* metatable = lua_topointer(script, -1);
    lua_pop(script, 1);
    for (int type = 0; type < valueTypes; ++type) {
        if (valueTypes_[type] != metatable) continue;
        Vector4 parts(0);
        // Raw reads skip the metatable, and a missing field counts as 0: a table with only x = 1
        // and the metatable of Vector3 becomes (1, 0, 0). The index has to be absolute, as read
        // makes it, because the key lies on top by then.
        for (int i = 0; i < 4 && valueTypeFields[type][i]; ++i) {
            lua_pushstring(script, valueTypeFields[type][i]);
            lua_rawget(script, index);
            parts[i] = static_cast<float>(lua_tonumber(script, -1));
            lua_pop(script, 1);
        }
        switch (type) {
            case 0: return Vector2(parts);
            case 1: return Vector3(parts);
            case 2: return parts;
            // This constructor takes w first, while it is the last of the fields.
            case 3: return Quaternion(parts.w, parts.x, parts.y, parts.z);
            case 4: return Color{parts.x, parts.y, parts.z, parts.w};
            default: return Rect{parts.x, parts.y, parts.z, parts.w};
        }
    }
    return {};
}

/// A function or table as the object that stands for it, the same one as long as somebody holds it.
template <class T>
Value ScriptState::reference(lua_State* script, int index) {
    ScriptState& state = of(script);
    auto found = state.references_.find(lua_topointer(script, index));
    if (found != state.references_.end()) return Value(found->second);
    lua_pushvalue(script, index);
    return create<T>(script);
}

Value ScriptState::read(lua_State* script, int index) {
    int top = lua_gettop(script);
    // Made absolute because the cases below push onto the stack: with three values there, -1
    // becomes 3. Pseudo-indices, from LUA_REGISTRYINDEX down, stay as they are.
    if (index < 0 && index > LUA_REGISTRYINDEX) index = top + 1 + index;
    switch (lua_type(script, index)) {
        case LUA_TBOOLEAN: return lua_toboolean(script, index) != 0;
        case LUA_TNUMBER: return lua_tonumber(script, index);
        case LUA_TSTRING:
            ScriptWeight::add(lua_objlen(script, index));  // an event or a list may keep the copy
            return textAt(script, index);
        case LUA_TUSERDATA: return objectAt(script, index);
        case LUA_TFUNCTION: return reference<ScriptFunction>(script, index);
        case LUA_TTABLE: {
            Value small = of(script).readValueType(script, index);
            return small.isNone() ? reference<ScriptTable>(script, index) : small;
        }
        case cdataType: {
            lua_rawgeti(script, LUA_REGISTRYINDEX, splitInt64Slot);
            lua_pushvalue(script, index);
            Value value;
            // Protected, because bit operations raise an error for cdata that is no number, such
            // as a struct. The value then stays none.
            if (lua_pcall(script, 1, 2, 0) == 0 && lua_isnumber(script, -2))
                value = (static_cast<std::int64_t>(lua_tonumber(script, -2)) << 32) +
                        static_cast<std::int64_t>(lua_tonumber(script, -1));
            lua_settop(script, top);
            return value;
        }
        default: return {};
    }
}

// Chunks and functions ------------------------------------------------------------------------------------------------

Ref<ScriptFunction> ScriptState::compile(std::string_view chunk, const std::string& name) {
    // Asks for script_ and not for handle(), which is null while the state is lent: that is just
    // when a worker compiles.
    if (!script_) return nullptr;
    if (luaL_loadbufferx(script_, chunk.data(), chunk.size(), name.c_str(), confined_ ? "t" : "bt")) {
        std::string message = textAt(script_, -1);
        lua_pop(script_, 1);
        throw ScriptError(message);
    }
    return create<ScriptFunction>(script_);
}

Value ScriptState::run(std::string_view chunk, const std::string& name) {
    if (!handle()) return {};
    return compile(chunk, name)->call({});
}

/// In place of the nil above the table. Answers its type; none after an error.
int ScriptState::pushInherited(int table, int key) {
    // Without a metatable the nil stays. Otherwise exactly one value takes its place, be it an
    // error message, because pushFunction counts one stack slot for each key. When the helper
    // answers nothing, the fixed single result makes that a nil.
    if (!lua_getmetatable(script_, table)) return LUA_TNIL;
    lua_settop(script_, table);
    lua_rawgeti(script_, LUA_REGISTRYINDEX, inheritSlot);
    lua_pushvalue(script_, table);
    lua_rawgeti(script_, LUA_REGISTRYINDEX, key);
    return lua_pcall(script_, 2, 1, 0) == 0 ? lua_type(script_, -1) : LUA_TNIL;
}

/// Answers the name as the state keeps it; tables on the way to the function stay below it. Empty, and the stack is as
/// it was, when there is no such function.
std::string_view ScriptState::pushFunction(std::string_view name) {
    auto path = paths_.find(name);
    if (path == paths_.end()) {
        path = paths_.emplace(name, std::vector<int>()).first;
        // Each part becomes a registry reference to a Lua string, so later lookups make no new
        // strings. "game.update" gives "game" from 0 to 4 and "update" from 5 to 11; start is then
        // 12 and the loop ends. An empty name still has one part, the empty key.
        for (std::size_t start = 0, end; start <= name.size(); start = end + 1) {
            end = std::min(name.find('.', start), name.size());
            lua_pushlstring(script_, name.data() + start, end - start);
            path->second.push_back(luaL_ref(script_, LUA_REGISTRYINDEX));
        }
    }
    // References to an element of an unordered_map survive a rehash, which the iterator wouldn't.
    const auto& [kept, keys] = *path;  // an `__index` may ask for other names
    int top = lua_gettop(script_), table = LUA_GLOBALSINDEX, type = LUA_TTABLE;
    for (int key : keys) {
        if (type != LUA_TTABLE) break;
        lua_rawgeti(script_, LUA_REGISTRYINDEX, key);
        lua_rawget(script_, table);
        type = lua_type(script_, -1);
        if (type == LUA_TNIL && table != LUA_GLOBALSINDEX) type = pushInherited(table, key);
        table = lua_gettop(script_);
    }
    // With 3 values on the stack before, "a.b" has to end at 5. If "a" is itself a function the
    // walk stops at 4, and without this count "a" would be answered in place of "a.b".
    bool complete = table == top + static_cast<int>(keys.size());
    if (complete && type == LUA_TFUNCTION) return kept;
    lua_settop(script_, top);
    return {};
}

Ref<ScriptFunction> ScriptState::function(std::string_view name) {
    if (!handle()) return nullptr;
    // A script run by an __index may close the state. This puts the end off until the stack has
    // been reset.
    Use use(*this);
    int top = lua_gettop(script_);
    Ref<ScriptFunction> function;
    if (!pushFunction(name).empty()) function = read(script_, -1).as<ScriptFunction>();
    lua_settop(script_, top);
    return function;
}

void ScriptState::describe(ClassOf<ScriptState>& it) {
    it.extends<Object>();
    it.abstract();
}
DORVO_CLASS(ScriptState);

}  // namespace dorvo
