#include "engine/script/ScriptState.h"

#include <lua.hpp>

#include "engine/object/ClassOf.h"
#include "engine/script/ScriptLibraries.h"

namespace dorvo {
namespace {

/// What a script holds of an object.
struct Handle {
    const void* mark;
    Object* object;
};
const char handleMark = 0;

// Fixed places in the registry, the same in every state. `luaL_ref` continues behind them.
enum Slot { stateSlot = 1, handlesSlot, metatablesSlot, makeInt64Slot, splitInt64Slot, describeClassSlot, valueTypesSlot };
constexpr int valueTypes = 6;
constexpr const char* valueTypeNames[valueTypes] = {"Vector2", "Vector3", "Vector4", "Quaternion", "Color", "Rect"};
constexpr const char* valueTypeFields[valueTypes][4] = {{"x", "y"}, {"x", "y", "z"}, {"x", "y", "z", "w"},
                                                        {"x", "y", "z", "w"}, {"r", "g", "b", "a"},
                                                        {"x", "y", "width", "height"}};
constexpr int cdataType = 10;

/// Puts together what an object of a class answers. In Lua it is faster than in any C: the interpreter never leaves
/// its own code for a look-up.
constexpr std::string_view describeClass = R"(
local getters, setters, members, staticGetters, staticSetters, base, name, metatable = ...
local item, setItem = rawget(members, "get_Item"), rawget(members, "set_Item")
if item then
    metatable.__index = function(self, key)
        local get = getters[key]
        if get then return get(self) end
        local member = members[key]
        if member ~= nil then return member end
        return item(self, key)
    end
else
    metatable.__index = function(self, key)
        local get = getters[key]
        if get then return get(self) end
        return members[key]
    end
end
metatable.__newindex = function(self, key, value)
    local set = setters[key]
    if set then return set(self, value) end
    if setItem then return setItem(self, key, value) end
    error(name .. (getters[key] and "." .. tostring(key) .. " can only be read"
                                 or " has no property '" .. tostring(key) .. "'"), 2)
end
setmetatable(members, {
    __index = function(_, key)
        local get = staticGetters[key]
        if get then return get() end
        if base then return base[key] end
    end,
    __newindex = function(class, key, value)
        local set = staticSetters[key]
        if set then return set(value) end
        if staticGetters[key] then error(name .. "." .. tostring(key) .. " can only be read", 2) end
        rawset(class, key, value)
    end,
})
)";

constexpr std::string_view makeInt64 = R"(
local high, low = ...
return require("ffi").cast("int64_t", high) * 4294967296LL + low
)";
constexpr std::string_view splitInt64 = R"(
local value, ffi = ..., require("ffi")
if not ffi.istype("int64_t", value) and not ffi.istype("uint64_t", value) then return nil end
value = ffi.cast("int64_t", value)
local high = tonumber(bit.arshift(value, 32))
return high, tonumber(value - high * 4294967296LL)
)";

const Handle* handleAt(lua_State* script, int index) {
    auto* handle = static_cast<const Handle*>(lua_touserdata(script, index));
    bool ours = handle && lua_type(script, index) == LUA_TUSERDATA && lua_objlen(script, index) == sizeof(Handle) &&
                handle->mark == &handleMark;
    return ours ? handle : nullptr;
}

void pushError(lua_State* script, const char* message) {
    luaL_where(script, 1);
    lua_pushstring(script, message);
    lua_concat(script, 2);
}

/// Runs an operation for a script. Every C++ object of the call is gone when it returns, because the caller may
/// unwind the script with an error: -1, and the message is on the stack.
int answerCall(lua_State* script, const Overloads& overloads, bool onObject) {
    try {
        Object* self = nullptr;
        if (onObject) {
            const Handle* handle = handleAt(script, 1);
            const ClassInfo* owner = overloads.operations.front().owner;
            if (!handle || !handle->object->classInfo().isA(*owner))
                throw ArgumentError(owner->name + "." + overloads.name + " is called on a " + owner->name +
                                    ", as object:" + overloads.name + "(…)");
            self = handle->object;
        }
        int first = onObject ? 2 : 1;
        int count = lua_gettop(script) + 1 - first;
        const Operation* operation = &overloads.operations.front();
        if (overloads.operations.size() > 1) {
            std::vector<Value> arguments;
            for (int i = 0; i < count; ++i) arguments.push_back(ScriptState::read(script, first + i));
            operation = &Call::pick(overloads, arguments);
        }
        Call call(*operation, script, first, count);
        call.checkCount();
        operation->call(self, call);
        return call.answered();
    } catch (const std::exception& error) {
        pushError(script, error.what());
        return -1;
    }
}

template <bool onObject>
int callOperation(lua_State* script) {
    auto* overloads = static_cast<const Overloads*>(lua_touserdata(script, lua_upvalueindex(1)));
    int answered = answerCall(script, *overloads, onObject);
    return answered < 0 ? lua_error(script) : answered;
}

int freeHandle(lua_State* script) {
    static_cast<Handle*>(lua_touserdata(script, 1))->object->release();
    return 0;
}
int sameObject(lua_State* script) {
    const Handle *a = handleAt(script, 1), *b = handleAt(script, 2);
    lua_pushboolean(script, a && b && a->object == b->object);
    return 1;
}
int handleToText(lua_State* script) {
    const Handle* handle = handleAt(script, 1);
    if (!handle) return luaL_error(script, "not an object");
    ScriptState::push(script, Value(handle->object).toText());
    return 1;
}

int addTrace(lua_State* script) {
    // Objects that aren't text say themselves what they are.
    if (!lua_isstring(script, 1)) {
        lua_getglobal(script, "tostring");
        lua_pushvalue(script, 1);
        lua_call(script, 1, 1);
        lua_replace(script, 1);
    }
    luaL_traceback(script, script, nullptr, 1);
    lua_createtable(script, 2, 0);
    lua_pushvalue(script, 1);
    lua_rawseti(script, -2, 1);
    lua_insert(script, -2);
    lua_rawseti(script, -2, 2);
    return 1;
}

std::string textAt(lua_State* script, int index) {
    std::size_t length = 0;
    const char* text = lua_tolstring(script, index, &length);
    return text ? std::string(text, length) : std::string();
}

void pushClosure(lua_State* script, const Overloads& overloads, bool onObject) {
    lua_pushlightuserdata(script, const_cast<Overloads*>(&overloads));
    lua_pushcclosure(script, onObject ? callOperation<true> : callOperation<false>, 1);
}

/// Property accessors are operations like any other; the binding keeps them as overload sets of one.
void setAccessors(lua_State* script, int table, const std::vector<Property>& properties, bool setters, bool onObject) {
    for (const Property& property : properties) {
        const Overloads& accessor = setters ? property.setter : property.getter;
        if (accessor.operations.empty()) lua_pushnil(script);
        else pushClosure(script, accessor, onObject);
        lua_setfield(script, table, property.name.c_str());
    }
}

}  // namespace

ScriptState::ScriptState() : script_(luaL_newstate()) {
    if (!script_) throw Error("no memory for a script state");
    self_ = std::make_shared<ScriptState*>(this);
    luaL_openlibs(script_);

    lua_pushlightuserdata(script_, this);
    lua_rawseti(script_, LUA_REGISTRYINDEX, stateSlot);
    lua_newtable(script_);  // handles by object, as long as a script holds them
    lua_createtable(script_, 0, 1);
    lua_pushliteral(script_, "v");
    lua_setfield(script_, -2, "__mode");
    lua_setmetatable(script_, -2);
    lua_rawseti(script_, LUA_REGISTRYINDEX, handlesSlot);
    lua_newtable(script_);  // metatables by class
    lua_rawseti(script_, LUA_REGISTRYINDEX, metatablesSlot);
    for (auto [slot, chunk, name] : {std::tuple{makeInt64Slot, makeInt64, "=makeInt64"},
                                     {splitInt64Slot, splitInt64, "=splitInt64"},
                                     {describeClassSlot, describeClass, "=describeClass"}}) {
        if (luaL_loadbuffer(script_, chunk.data(), chunk.size(), name)) throw Error(textAt(script_, -1));
        lua_rawseti(script_, LUA_REGISTRYINDEX, slot);
    }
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
}

ScriptState::~ScriptState() { close(); }

void ScriptState::close() {
    if (!script_) return;
    *self_ = nullptr;  // references find no state from now on
    references_.clear();
    lua_close(std::exchange(script_, nullptr));
}

ScriptState& ScriptState::of(lua_State* script) {
    lua_rawgeti(script, LUA_REGISTRYINDEX, stateSlot);
    auto* state = static_cast<ScriptState*>(lua_touserdata(script, -1));
    lua_pop(script, 1);
    return *state;
}

void ScriptState::registerClass(const ClassInfo& info) {
    if (!script_ || !classes_.insert(&info).second) return;
    if (info.base) registerClass(*info.base);
    lua_State* L = script_;
    int top = lua_gettop(L);

    // The class table stands in its module or is global. Scripts may have made it already: its entries stay.
    lua_pushvalue(L, LUA_GLOBALSINDEX);
    std::string path = info.module.empty() ? info.name : info.module + "." + info.name;
    for (std::size_t start = 0, end; start <= path.size(); start = end + 1) {
        end = std::min(path.find('.', start), path.size());
        std::string part = path.substr(start, end - start);
        lua_getfield(L, -1, part.c_str());
        if (!lua_istable(L, -1)) {
            lua_pop(L, 1);
            lua_newtable(L);
            lua_pushvalue(L, -1);
            lua_setfield(L, -3, part.c_str());
        }
    }
    int members = lua_gettop(L);
    lua_pushnil(L);
    lua_setmetatable(L, members);

    // Everything that the bases offer is copied in, so that a look-up is one step.
    lua_newtable(L);
    int metatable = lua_gettop(L);
    constexpr const char* tables[] = {"getters", "setters", "staticGetters", "staticSetters"};
    for (const char* name : tables) {
        lua_newtable(L);
        lua_pushvalue(L, -1);
        lua_setfield(L, metatable, name);
    }
    int base = 0;
    if (info.base) {
        pushMetatable(L, *info.base);
        for (int i = 0; i < 4; ++i) {
            lua_getfield(L, -1, tables[i]);
            for (lua_pushnil(L); lua_next(L, -2);) {
                lua_pushvalue(L, -2);
                lua_insert(L, -2);
                lua_rawset(L, metatable + 1 + i);
            }
            lua_pop(L, 1);
        }
        lua_getfield(L, -1, "members");
        base = lua_gettop(L);
    }
    for (const ClassInfo* from = &info; from; from = from->base) {
        for (auto* list : {&from->operations, &from->functions}) {
            for (const Overloads& overloads : *list) {
                lua_getfield(L, members, overloads.name.c_str());
                bool taken = !lua_isnil(L, -1);
                lua_pop(L, 1);
                if (taken) continue;
                pushClosure(L, overloads, list == &from->operations);
                lua_setfield(L, members, overloads.name.c_str());
            }
        }
    }
    if (!info.makers.operations.empty()) {
        pushClosure(L, info.makers, false);
        lua_setfield(L, members, "New");
    }
    for (auto& [name, value] : info.constants) {
        push(L, value);
        lua_setfield(L, members, name.c_str());
    }
    setAccessors(L, metatable + 1, info.properties, false, true);
    setAccessors(L, metatable + 2, info.properties, true, true);
    setAccessors(L, metatable + 3, info.statics, false, false);
    setAccessors(L, metatable + 4, info.statics, true, false);

    for (auto [name, function] : {luaL_Reg{"__gc", freeHandle}, {"__eq", sameObject}, {"__tostring", handleToText}}) {
        lua_pushcfunction(L, function);
        lua_setfield(L, metatable, name);
    }
    lua_pushvalue(L, members);
    lua_setfield(L, metatable, "members");

    lua_rawgeti(L, LUA_REGISTRYINDEX, describeClassSlot);
    for (int argument : {metatable + 1, metatable + 2, members, metatable + 3, metatable + 4}) lua_pushvalue(L, argument);
    if (base) lua_pushvalue(L, base);
    else lua_pushnil(L);
    lua_pushstring(L, info.name.c_str());
    lua_pushvalue(L, metatable);
    lua_call(L, 8, 0);

    lua_rawgeti(L, LUA_REGISTRYINDEX, metatablesSlot);
    lua_pushlightuserdata(L, const_cast<ClassInfo*>(&info));
    lua_pushvalue(L, metatable);
    lua_rawset(L, -3);
    for (const std::string& alias : info.aliases) {
        lua_pushvalue(L, members);
        lua_setglobal(L, alias.c_str());
    }
    lua_settop(L, top);
}

/// The metatable of the nearest registered class.
void ScriptState::pushMetatable(lua_State* script, const ClassInfo& info) {
    lua_rawgeti(script, LUA_REGISTRYINDEX, metatablesSlot);
    for (const ClassInfo* nearest = &info; nearest; nearest = nearest->base) {
        lua_pushlightuserdata(script, const_cast<ClassInfo*>(nearest));
        lua_rawget(script, -2);
        if (!lua_isnil(script, -1)) break;
        lua_pop(script, 1);
        if (!nearest->base) {  // no class of its line is exported: it is still an object
            ScriptState& state = of(script);
            state.registerClass(*nearest);
            pushMetatable(script, *nearest);
            break;
        }
    }
    lua_remove(script, -2);
}

void ScriptState::pushObject(lua_State* script, Object* object) {
    if (!object || object->isDestroyed()) return lua_pushnil(script);
    if (auto* reference = dynamic_cast<ScriptReference*>(object)) return reference->push(script);
    lua_rawgeti(script, LUA_REGISTRYINDEX, handlesSlot);
    lua_pushlightuserdata(script, object);
    lua_rawget(script, -2);
    if (lua_isnil(script, -1)) {
        lua_pop(script, 1);
        auto* handle = static_cast<Handle*>(lua_newuserdata(script, sizeof(Handle)));
        *handle = {&handleMark, object};
        pushMetatable(script, object->classInfo());
        object->retain();
        lua_setmetatable(script, -2);
        lua_pushlightuserdata(script, object);
        lua_pushvalue(script, -2);
        lua_rawset(script, -4);
    }
    lua_remove(script, -2);
}

Object* ScriptState::objectAt(lua_State* script, int index) {
    const Handle* handle = handleAt(script, index);
    return handle ? handle->object : nullptr;
}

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
            if (std::abs(static_cast<double>(whole)) <= 9007199254740992.0)
                return lua_pushnumber(script, static_cast<double>(whole));
            lua_rawgeti(script, LUA_REGISTRYINDEX, makeInt64Slot);
            lua_pushnumber(script, static_cast<double>(whole >> 32));
            lua_pushnumber(script, static_cast<double>(whole & 0xFFFFFFFF));
            return lua_call(script, 2, 1);
        }
        case K::text: return lua_pushlstring(script, value.text().data(), value.text().size());
        case K::bytes:
            return lua_pushlstring(script, reinterpret_cast<const char*>(value.bytes().data()), value.bytes().size());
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
            case 3: return Quaternion(parts.w, parts.x, parts.y, parts.z);
            case 4: return Color{parts.x, parts.y, parts.z, parts.w};
            default: return Rect{parts.x, parts.y, parts.z, parts.w};
        }
    }
    return {};
}

template <class T>
Value ScriptState::reference(lua_State* script, int index) {
    ScriptState& state = of(script);
    auto found = state.references_.find(lua_topointer(script, index));
    if (found != state.references_.end()) return Value(found->second);
    lua_pushvalue(script, index);
    return create<T>(script);
}

Value ScriptState::read(lua_State* script, int index) {
    if (index < 0 && index > LUA_REGISTRYINDEX) index = lua_gettop(script) + 1 + index;
    switch (lua_type(script, index)) {
        case LUA_TBOOLEAN: return lua_toboolean(script, index) != 0;
        case LUA_TNUMBER: return lua_tonumber(script, index);
        case LUA_TSTRING: return textAt(script, index);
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
            if (lua_pcall(script, 1, 2, 0) == 0 && lua_isnumber(script, -2))
                value = (static_cast<std::int64_t>(lua_tonumber(script, -2)) << 32) +
                        static_cast<std::int64_t>(lua_tonumber(script, -1));
            lua_settop(script, -2 - (lua_gettop(script) > index ? 1 : 0));
            return value;
        }
        default: return {};
    }
}

void ScriptState::protectedCall(lua_State* script, int arguments, int results) {
    int function = lua_gettop(script) - arguments;
    lua_pushcfunction(script, addTrace);
    lua_insert(script, function);
    if (lua_pcall(script, arguments, results, function) == 0) {
        lua_remove(script, function);
        return;
    }
    std::string message, trace;
    if (lua_istable(script, -1)) {
        lua_rawgeti(script, -1, 1);
        lua_rawgeti(script, -2, 2);
        message = textAt(script, -2);
        trace = textAt(script, -1);
    } else {
        message = textAt(script, -1);  // out of memory, or an error in the handler
    }
    lua_settop(script, function - 1);
    throw ScriptError(message, trace);
}

Value ScriptState::run(std::string_view chunk, const std::string& name) {
    if (!script_) return {};
    int top = lua_gettop(script_);
    if (luaL_loadbuffer(script_, chunk.data(), chunk.size(), name.c_str())) {
        std::string message = textAt(script_, -1);
        lua_settop(script_, top);
        throw ScriptError(message);
    }
    protectedCall(script_, 0, 1);
    Value result = read(script_, -1);
    lua_settop(script_, top);
    return result;
}

Ref<ScriptFunction> ScriptState::function(std::string_view name) {
    if (!script_) return nullptr;
    int top = lua_gettop(script_);
    lua_pushvalue(script_, LUA_GLOBALSINDEX);
    for (std::size_t start = 0, end; start <= name.size() && lua_istable(script_, -1); start = end + 1) {
        end = std::min(name.find('.', start), name.size());
        lua_pushlstring(script_, name.data() + start, end - start);
        lua_rawget(script_, -2);
    }
    Ref<ScriptFunction> function;
    if (lua_isfunction(script_, -1)) function = read(script_, -1).as<ScriptFunction>();
    lua_settop(script_, top);
    return function;
}

void ScriptState::describe(ClassOf<ScriptState>& it) {
    it.extends<Object>();
    it.abstract();
}

}  // namespace dorvo
