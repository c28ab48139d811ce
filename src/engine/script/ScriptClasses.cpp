// How classes and their objects look to scripts: the half of `ScriptState` that deals with them.
#include <algorithm>
#include <lua.hpp>

#include "engine/object/ClassOf.h"
#include "engine/script/ScriptErrors.h"
#include "engine/script/ScriptState.h"
#include "engine/script/ScriptWeight.h"

namespace dorvo {
namespace {

/// What a script holds of an object.
struct Handle {
    // The address of `handleMark` while the handle is in use, null after `freeHandle`. `handleAt`
    // knows a handle by it.
    const void* mark;
    // The handle owns one reference: `pushObject` takes it, `freeHandle` gives it back, and
    // `replaceObject` exchanges it for one to the successor.
    Object* object;
};
// Only its address counts, which no other userdata has a reason to hold.
const char handleMark = 0;

/// Puts together what a class and its objects answer. In Lua it is faster than in any C: the interpreter never leaves
/// its own code for a look-up.
///
/// `members` has everything that is inherited too, so that most look-ups are one step. What scripts write into a class
/// table counts for the classes below it as well: such names leave `members` and are looked up from class to class.
constexpr std::string_view describeClass = R"(
local error, ipairs, next, rawset, setmetatable = error, ipairs, next, rawset, setmetatable
local tostring, type = tostring, type
return function(name, class, metatable, base, own, getters, setters, staticGetters, staticSetters)
    local defined = { New = true } -- a base's would make an object of the base
    for _, entries in ipairs { own, getters, setters, staticGetters, staticSetters } do
        for key in next, entries do defined[key] = true end
    end
    local function inherit(entries, inherited)
        for key, value in next, inherited do
            if not defined[key] then entries[key] = value end
        end
    end
    local members = {}
    for key, value in next, own do members[key] = value end
    if base then
        inherit(members, base.members)
        inherit(getters, base.getters)
        inherit(setters, base.setters)
        inherit(staticGetters, base.staticGetters)
        inherit(staticSetters, base.staticSetters)
        base.heirs[#base.heirs + 1] = metatable
    end

    local heirs = {}
    local function override(key)
        members[key] = nil
        for _, heir in ipairs(heirs) do heir.override(key) end
    end
    for key in next, class do override(key) end

    local baseClass = base and base.class
    setmetatable(class, {
        __index = function(_, key)
            local member = members[key]
            if member ~= nil then return member end
            local get = staticGetters[key]
            if get then return get() end
            member = own[key]
            if member ~= nil then return member end
            if baseClass and key ~= "New" then return baseClass[key] end
        end,
        __newindex = function(_, key, value)
            local set = staticSetters[key]
            if set then return set(value) end
            if staticGetters[key] then error(name .. "." .. tostring(key) .. " can only be read", 2) end
            override(key)
            rawset(class, key, value)
        end,
    })

    local item, setItem = members.get_Item, members.set_Item
    if item then
        metatable.__index = function(self, key)
            if type(key) == "string" then
                local get = getters[key]
                if get then return get(self) end
                local member = members[key]
                if member == nil then member = class[key] end
                if member ~= nil then return member end
            end
            return item(self, key)
        end
    else
        metatable.__index = function(self, key)
            local get = getters[key]
            if get then return get(self) end
            local member = members[key]
            if member ~= nil then return member end
            return class[key]
        end
    end
    metatable.__newindex = function(self, key, value)
        local set = setters[key]
        if set then return set(self, value) end
        if setItem then return setItem(self, key, value) end
        error(name .. (getters[key] and "." .. tostring(key) .. " can only be read"
                                     or " has no property '" .. tostring(key) .. "'"), 2)
    end
    metatable.__call = members.Invoke
    local count = item and getters.Count
    metatable.__len = count and function(self) return count(self) end
    metatable.__metatable = name
    metatable.members, metatable.getters, metatable.setters = members, getters, setters
    metatable.staticGetters, metatable.staticSetters = staticGetters, staticSetters
    metatable.class, metatable.heirs, metatable.override = class, heirs, override
end
)";

// Null for whatever isn't a live handle. The length is compared before `mark` is read, because a
// shorter block or a light pointer has no such field to read.
const Handle* handleAt(lua_State* script, int index) {
    auto* handle = static_cast<const Handle*>(lua_touserdata(script, index));
    // A light pointer has no length.
    bool ours = handle && lua_objlen(script, index) == sizeof(Handle) && handle->mark == &handleMark;
    return ours ? handle : nullptr;
}

// From worst to best, so that `std::min` of two fits is the fit of both together.
enum class Fit { no, perhaps, yes };

/// What the script's own type of an argument tells. Of nil, tables and 64-bit numbers it tells nothing.
Fit fitByType(const Parameter& parameter, lua_State* script, int index) {
    using Kind = ParameterKind;
    // For types that settle the matter: the answer is yes or no, never perhaps.
    auto only = [](bool fits) { return fits ? Fit::yes : Fit::no; };
    if (parameter.kind == Kind::any) return Fit::yes;
    switch (lua_type(script, index)) {
        case LUA_TBOOLEAN: return only(parameter.kind == Kind::flag);
        case LUA_TNUMBER: return only(parameter.kind == Kind::number);
        case LUA_TSTRING: return only(parameter.kind == Kind::text);
        case LUA_TFUNCTION:
            // A parameter of the object kind may be one for a `ScriptFunction`, as in
            // `wantsFunction`, so a function isn't ruled out there.
            return parameter.kind == Kind::object ? Fit::perhaps : only(parameter.kind == Kind::function);
        case LUA_TUSERDATA: {
            const Handle* handle = handleAt(script, index);
            // Foreign userdata stays undecided, and so does a destroyed object: `pushObject` hands
            // such objects to scripts as nil, of which the type tells nothing either.
            if (!handle || handle->object->isDestroyed()) return Fit::perhaps;
            if (parameter.kind == Kind::function || parameter.kind == Kind::list) return Fit::perhaps;
            return only(parameter.kind == Kind::object && parameter.classInfo().isClassOf(*handle->object));
        }
        default: return Fit::perhaps;
    }
}

// The worst fit among the arguments that are there. A number and a nil for a number and a text
// give yes and perhaps, so perhaps. Without arguments it is yes, since nothing speaks against the
// operation.
Fit fitByTypes(const Operation& operation, lua_State* script, int first, int count) {
    Fit fit = Fit::yes;
    int index = 0;
    for (const Parameter& parameter : *operation.parameters) {
        // Parameters without an argument and all that a `rest` parameter takes in aren't judged;
        // whether the count is right was asked before, with `takes`.
        if (index == count || parameter.kind == ParameterKind::rest || fit == Fit::no) break;
        fit = std::min(fit, fitByType(parameter, script, first + index++));
    }
    return fit;
}

/// The overload for a call from a script. Values are made of the arguments only where neither their number nor their
/// types decide.
const Operation& pick(const Overloads& overloads, lua_State* script, int first, int count) {
    // A lone operation is returned even for a wrong count, which `answerCall` has checked
    // afterwards.
    if (overloads.operations.size() == 1) return overloads.operations.front();
    // `counted` starts with the first overload, so that there is something to return when none
    // takes this count.
    const Operation *counted = &overloads.operations.front(), *sure = nullptr;
    int byCount = 0, byTypes = 0;
    for (const Operation& operation : overloads.operations) {
        if (!operation.takes(static_cast<std::size_t>(count))) continue;
        counted = &operation;
        ++byCount;
        Fit fit = fitByTypes(operation, script, first, count);
        if (fit != Fit::no) ++byTypes;
        // A later one overwrites an earlier one, which does no harm: `sure` is used only when a
        // single overload is left by types.
        if (fit == Fit::yes) sure = &operation;
    }
    if (byCount <= 1) return *counted;
    // With one overload for a number and one for a text, the argument 5 gives yes and no, so the
    // first is taken here. Nil gives perhaps twice, and a single perhaps leaves `sure` null: both
    // go on to the values.
    if (byTypes == 1 && sure) return *sure;
    std::vector<Value> arguments;
    for (int i = 0; i < count; ++i) arguments.push_back(ScriptState::read(script, first + i));
    return Call::pick(overloads, arguments);
}

// Optional parameters don't count, as nil is a proper argument there. `classInfo` is compared as
// the address of a function, without calling it.
bool wantsFunction(const Parameter& parameter) {
    if (parameter.optional) return false;
    return parameter.kind == ParameterKind::function || parameter.classInfo == &classOf<ScriptFunction>;
}

// Only a nil that was written out is reported: `lua_isnil` is false for an argument left out. It
// stops at the first, so one call gives at most one warning.
void warnOfNilCallbacks(const Operation& operation, lua_State* script, int first) {
    for (std::size_t i = 0; i < operation.parameters->size(); ++i) {
        if (!wantsFunction((*operation.parameters)[i]) || !lua_isnil(script, first + static_cast<int>(i))) continue;
        std::string owner = operation.owner ? operation.owner->name + "." : "";
        return scriptErrors::warnOfNoFunction(script, owner + operation.name, 1);
    }
}

/// Runs an operation for a script. Every C++ object of the call is gone when it returns, because the caller may
/// unwind the script with an error: -1, and the message is on the stack.
int answerCall(lua_State* script, const Overloads& overloads, bool onObject, bool takesCallbacks) {
    try {
        // This and the stack check stand inside the `try`, so that what they throw reaches the
        // script as an error and no exception crosses the interpreter.
        if (ScriptState::isOneEnding()) throw Error(overloads.name + " was called after the scripts have ended");
        scriptErrors::requireStack();
        Object* self = nullptr;
        if (onObject) {
            const Handle* handle = handleAt(script, 1);
            const ClassInfo* owner = overloads.operations.front().owner;
            // Typical for `object.method(x)` with a dot, where `x` arrives in the place of the
            // object. The class has to be compared too, because `x` may well be a handle, but of
            // an unrelated class.
            if (!handle || !handle->object->classInfo().isA(*owner))
                throw ArgumentError(owner->name + "." + overloads.name + " is called on a " + owner->name +
                                    ", as object:" + overloads.name + "(…)");
            self = handle->object;
        }
        int first = onObject ? 2 : 1;
        // With three values on the stack, an operation on an object has two arguments, from slot 2
        // on, and a static function has three, from slot 1 on.
        int count = lua_gettop(script) + 1 - first;
        const Operation& operation = pick(overloads, script, first, count);
        Call call(operation, script, first, count);
        // As many arguments as parameters need no check. Other counts may still be right, through
        // optional parameters or a `rest`.
        if (static_cast<std::size_t>(count) != operation.parameters->size()) call.checkCount();
        if (takesCallbacks) warnOfNilCallbacks(operation, script, first);
        operation.call(self, call);
        return call.answered();
    } catch (const ScriptError& error) {
        // Caught ahead of the general case, which would put a second place in front. `passOn`
        // keeps the error's trace, so that `scriptErrors::at` can join it to the trace of the
        // calling script.
        lua_pushstring(script, error.what());  // it names its place already
        scriptErrors::passOn(error);
        return -1;
    } catch (const std::exception& error) {
        luaL_where(script, 1);
        // Other errors name the operation themselves, or say enough.
        bool isNull = dynamic_cast<const NullReference*>(&error);
        const ClassInfo* owner = isNull ? overloads.operations.front().owner : nullptr;
        // An empty text when there is nothing to name, so that there are three parts to join in
        // either case: place, operation, message.
        lua_pushstring(script, owner ? (owner->name + "." + overloads.name + ": ").c_str() : "");
        lua_pushstring(script, error.what());
        lua_concat(script, 3);
        return -1;
    }
}

// Both flags are part of the function's type, so the closure needs no upvalue but the overloads,
// and a call doesn't have to look at the parameters for callbacks.
template <bool onObject, bool takesCallbacks>
int callOperation(lua_State* script) {
    auto* overloads = static_cast<const Overloads*>(lua_touserdata(script, lua_upvalueindex(1)));
    int answered = answerCall(script, *overloads, onObject, takesCallbacks);
    // `lua_error` doesn't return and may jump past destructors. That is why this function has only
    // a pointer and a number of its own, and the work is done in `answerCall`.
    return answered < 0 ? lua_error(script) : answered;
}

int freeHandle(lua_State* script) {
    if (const Handle* handle = handleAt(script, 1)) {
        // Another finalizer may still reach this handle later. Without its mark `handleAt` no
        // longer takes it for one, so the object is released once and not used through it
        // afterwards.
        const_cast<Handle*>(handle)->mark = nullptr;
        handle->object->release();
    }
    return 0;
}
// Two handles can stand for one object: `replaceObject` turns a handle to the successor even when
// scripts had one for that already.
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

/// Both `__index` and `__newindex` of a class that isn't known yet: makes it known, then tries again.
int useClass(lua_State* script) {
    auto* info = static_cast<const ClassInfo*>(lua_touserdata(script, lua_upvalueindex(1)));
    ScriptState& state = ScriptState::of(script);
    // It replaces the metatable that led here and leaves the stack as it was, so the key, and the
    // value when there is one, are still on top for the second try.
    state.registerClass(*info);
    // While the state is ending, `registerClass` does nothing. The old metatable would then still
    // be in place, and trying again would lead back here without end.
    if (!state.hasClass(*info))
        return luaL_error(script, "%s was used after the scripts have ended", info->name.c_str());
    // `__index` comes with the table and the key, `__newindex` with the value as well.
    bool isWritten = lua_gettop(script) == 3;
    if (isWritten)
        lua_settable(script, 1);
    else
        lua_gettable(script, 1);
    return isWritten ? 0 : 1;
}

/// What a native function is to scripts. Only a property is cleared by nil: elsewhere that is a slip.
enum class Role { operation, accessor };

// The closure holds the bare address of `overloads`, which therefore must stay in place as long as
// scripts can call it. Whether callbacks are to be checked is settled here, once for all calls.
void pushNative(lua_State* script, const Overloads& overloads, bool onObject, Role role = Role::operation) {
    bool takesCallbacks = role == Role::operation && std::ranges::any_of(overloads.operations, [](auto& operation) {
                              return std::ranges::any_of(*operation.parameters, wantsFunction);
                          });
    static constexpr lua_CFunction calls[2][2] = {{callOperation<false, false>, callOperation<false, true>},
                                                  {callOperation<true, false>, callOperation<true, true>}};
    lua_pushlightuserdata(script, const_cast<Overloads*>(&overloads));
    lua_pushcclosure(script, calls[onObject][takesCallbacks], 1);
}
void setFunction(lua_State* script, const Overloads& overloads, bool onObject, Role role = Role::operation) {
    // A property without a setter thus leaves no entry among the setters, from which
    // `describeClass` tells that it can only be read.
    if (overloads.operations.empty()) return;
    pushNative(script, overloads, onObject, role);
    lua_setfield(script, -2, overloads.name.c_str());
}

/// The table on top, or a new one in its place: what stands at a dotted path below it.
void enterTable(lua_State* script, std::string_view path) {
    // For "Shop.Items" the steps are "Shop" from 0 to 4 and "Items" from 5 to 10; then `start` is
    // 11 and the loop ends. Each step leaves as many values on the stack as it found.
    for (std::size_t start = 0, end; start <= path.size(); start = end + 1) {
        end = std::min(path.find('.', start), path.size());
        lua_pushlstring(script, path.data() + start, end - start);
        lua_pushvalue(script, -1);
        // Raw, because a step may be a class table whose `__index` would make the class known or
        // ask its base.
        lua_rawget(script, -3);
        if (!lua_istable(script, -1)) {
            // The key stays below the new table. Both are pushed again for `lua_rawset`, which
            // takes its copies off, so the stack has the same shape as when the table was found.
            lua_pop(script, 1);
            lua_newtable(script);
            lua_pushvalue(script, -2);
            lua_pushvalue(script, -2);
            lua_rawset(script, -5);
        }
        // The table found takes the place of the one it was found in, and the key above it goes.
        lua_replace(script, -3);
        lua_pop(script, 1);
    }
}

/// Makes global what the table on top has under the first name of a path, unless the game uses that name.
void publish(lua_State* script, std::string_view path) {
    // Of "Shop.Items" only "Shop" becomes global; the rest is reached through it.
    std::string_view name = path.substr(0, path.find('.'));
    lua_pushlstring(script, name.data(), name.size());
    lua_pushvalue(script, -1);
    lua_rawget(script, LUA_GLOBALSINDEX);
    if (!lua_isnil(script, -1)) return lua_pop(script, 2);
    // The nil gives way to a second copy of the name: one is used up by the look-up, the other by
    // the assignment. The table that was on top is there again at the end.
    lua_copy(script, -2, -1);
    lua_rawget(script, -3);
    lua_rawset(script, LUA_GLOBALSINDEX);
}

}  // namespace

void ScriptState::prepareClasses() {
    lua_newtable(script_);  // classes and modules by name, whatever the game does with its globals
    lua_rawseti(script_, LUA_REGISTRYINDEX, classesSlot);
    lua_newtable(script_);  // handles by object, as long as a script holds them
    // The values are weak, so this table doesn't keep a handle alive. Otherwise no handle would
    // ever be collected and no object released before the state closes.
    lua_createtable(script_, 0, 1);
    lua_pushliteral(script_, "v");
    lua_setfield(script_, -2, "__mode");
    lua_setmetatable(script_, -2);
    lua_rawseti(script_, LUA_REGISTRYINDEX, handlesSlot);
    lua_newtable(script_);  // metatables by class
    lua_rawseti(script_, LUA_REGISTRYINDEX, metatablesSlot);
    keep(describeClassSlot, describeClass, "=describeClass");
}

/// The class table stands in its module or is global. It is made when it is first asked for.
void ScriptState::pushClassTable(lua_State* script, const ClassInfo& info) {
    lua_rawgeti(script, LUA_REGISTRYINDEX, classesSlot);
    // Four slots are used from here: all classes, the module, the class, and all classes again for
    // `publish`. Without a module the second is the same table as the first.
    int root = lua_gettop(script), module = root + 1;
    lua_pushvalue(script, root);
    if (!info.module.empty()) enterTable(script, info.module);
    lua_pushvalue(script, module);
    enterTable(script, info.name);
    // An alias is another key for the same table, so what scripts write through one name is seen
    // through the other.
    for (const std::string& alias : info.aliases) {
        lua_pushstring(script, alias.c_str());
        lua_pushvalue(script, -2);
        lua_rawset(script, module);
    }
    lua_pushvalue(script, root);
    publish(script, info.module.empty() ? info.name : info.module);
    if (info.module.empty())
        for (const std::string& alias : info.aliases) publish(script, alias);
    // The class table moves into the lowest slot and everything above it is dropped: one value
    // more than before the call.
    lua_copy(script, -2, root);
    lua_settop(script, root);
}

void ScriptState::pushAllClasses(lua_State* script) {
    for (const ClassInfo* info : ClassRegistry::all()) {
        // A known class has the metatable from `describeClass`, which the one below would replace.
        if (hasClass(*info)) continue;
        pushClassTable(script, *info);
        lua_createtable(script, 0, 2);
        lua_pushlightuserdata(script, const_cast<ClassInfo*>(info));
        lua_pushcclosure(script, useClass, 1);
        lua_pushvalue(script, -1);
        lua_setfield(script, -3, "__index");
        lua_setfield(script, -2, "__newindex");
        lua_setmetatable(script, -2);
        lua_pop(script, 1);
    }
    lua_rawgeti(script, LUA_REGISTRYINDEX, classesSlot);
}

void ScriptState::registerClass(const ClassInfo& info) {
    lua_State* script = lent_ ? nullptr : script_;  // scripts that have asked it to close are still running
    // The class counts as known before it is described, so that a look-up of it on the way doesn't
    // start all over.
    if (!script || !classes_.insert(&info).second) return;
    // The base has to be complete first: `describeClass` copies members and accessors out of its
    // metatable.
    if (info.base) registerClass(*info.base);
    int top = lua_gettop(script);

    // The function and then its nine arguments, in the order of its parameters. Each step from
    // here to the call must leave exactly one value more on the stack.
    lua_rawgeti(script, LUA_REGISTRYINDEX, describeClassSlot);
    lua_pushstring(script, info.name.c_str());
    pushClassTable(script, info);

    lua_newtable(script);  // the metatable of its objects
    for (auto [name, function] : {luaL_Reg{"__gc", freeHandle}, {"__eq", sameObject}, {"__tostring", handleToText}}) {
        lua_pushcfunction(script, function);
        lua_setfield(script, -2, name);
    }
    // Entered before the constants are pushed: one of them may be an object of this very class,
    // for which `pushMetatable` must find the metatable here, as the class won't be registered
    // twice.
    lua_rawgeti(script, LUA_REGISTRYINDEX, metatablesSlot);
    lua_pushlightuserdata(script, const_cast<ClassInfo*>(&info));
    lua_pushvalue(script, -3);
    lua_rawset(script, -3);
    lua_pop(script, 1);

    if (info.base)
        pushMetatable(script, *info.base);
    else
        lua_pushnil(script);

    lua_newtable(script);
    // All of these share one table, so of equal names the later one stays: an operation replaces a
    // function, a constant replaces both.
    for (const Overloads& overloads : info.functions) setFunction(script, overloads, false);
    for (const Overloads& overloads : info.operations) setFunction(script, overloads, true);
    setFunction(script, info.makers, false);
    for (auto& [name, value] : info.constants) {
        push(script, value);
        lua_setfield(script, -2, name.c_str());
    }
    // Property accessors are operations like any other.
    for (auto [list, onObject] : {std::pair{&info.properties, true}, {&info.statics, false}}) {
        // Two lists with two accessors each give the last four arguments: getters, setters, static
        // getters, static setters. Another order would make `describeClass` confuse them.
        for (auto accessor : {&Property::getter, &Property::setter}) {
            lua_newtable(script);
            for (const Property& property : *list) setFunction(script, property.*accessor, onObject, Role::accessor);
        }
    }
    lua_call(script, 9, 0);
    lua_settop(script, top);
}

/// A function for `package.preload`: makes its class known and answers the class table.
int ScriptState::openClass(lua_State* script) {
    auto* info = static_cast<const ClassInfo*>(lua_touserdata(script, lua_upvalueindex(1)));
    of(script).registerClass(*info);
    // The same table that the class has under its module or as a global, so it makes no difference
    // to scripts how they came by it.
    pushClassTable(script, *info);
    return 1;
}

void ScriptState::preloadClass(const ClassInfo& info) {
    lua_State* script = handle();
    if (!script) return;
    lua_getglobal(script, "package");
    lua_getfield(script, -1, "preload");
    lua_pushlightuserdata(script, const_cast<ClassInfo*>(&info));
    lua_pushcclosure(script, openClass, 1);
    // Module "Shop" and class "Item" make `require "Shop.Item"` work. Until then the class costs
    // no more than this closure.
    lua_setfield(script, -2, (info.module + "." + info.name).c_str());
    lua_pop(script, 2);
}

Ref<ScriptFunction> ScriptState::native(Operation operation) {
    if (!handle()) return nullptr;
    // Copied first, because the operation is moved from below.
    std::string name = operation.name;
    // Kept in the state, since the closure made from it only has the address.
    Overloads& overloads = natives_.emplace_back(Overloads{name, {}});
    overloads.operations.push_back(std::move(operation));
    pushNative(script_, overloads, false);
    return create<ScriptFunction>(script_);
}

void ScriptState::addNative(lua_State* script, Operation operation) {
    // "Shop.price" is stored as "price" in the table on top. Without a dot `find` gives `npos`,
    // and adding 1 wraps to 0, so the whole name stays.
    std::string name = operation.name.substr(operation.name.find('.') + 1);
    of(script).native(std::move(operation))->push(script);
    lua_setfield(script, -2, name.c_str());
}

/// The metatable of the nearest class that scripts may see. The first object of a listed class makes that known.
void ScriptState::pushMetatable(lua_State* script, const ClassInfo& info) {
    lua_rawgeti(script, LUA_REGISTRYINDEX, metatablesSlot);
    for (const ClassInfo* nearest = &info;; nearest = nearest->base) {
        lua_pushlightuserdata(script, const_cast<ClassInfo*>(nearest));
        lua_rawget(script, -2);
        if (!lua_isnil(script, -1)) break;
        lua_pop(script, 1);
        // An object of an unlisted class whose base is listed gets the metatable of that base. The
        // comparison of addresses passes over a class that merely shares its name with a listed
        // one. The outermost base ends the search in any case.
        if (!nearest->base || ClassRegistry::find(nearest->name) == nearest) {
            of(script).registerClass(*nearest);
            lua_pushlightuserdata(script, const_cast<ClassInfo*>(nearest));
            lua_rawget(script, -2);
            break;
        }
    }
    lua_remove(script, -2);
}

void ScriptState::pushObject(lua_State* script, Object* object) {
    if (!object || object->isDestroyed()) return lua_pushnil(script);
    if (object->classInfo().isA(classOf<ScriptReference>())) return static_cast<ScriptReference*>(object)->push(script);
    // An object that scripts still hold gets the handle it has, so it also stays the same key in
    // their tables.
    lua_rawgeti(script, LUA_REGISTRYINDEX, handlesSlot);
    lua_pushlightuserdata(script, object);
    lua_rawget(script, -2);
    if (lua_isnil(script, -1)) {
        lua_pop(script, 1);
        auto* handle = static_cast<Handle*>(lua_newuserdata(script, sizeof(Handle)));
        *handle = {&handleMark, object};
        pushMetatable(script, object->classInfo());
        // Once the metatable is set, `freeHandle` will release the object, so the reference must
        // be taken before. Taken ahead of `pushMetatable`, it would be lost if that raised an
        // error.
        object->retain();
        lua_setmetatable(script, -2);
        lua_pushlightuserdata(script, object);
        lua_pushvalue(script, -2);
        lua_rawset(script, -4);
        ScriptWeight::handedOver(script, *object);
    }
    lua_remove(script, -2);
}

std::vector<Value> ScriptState::heldObjects() const {
    std::vector<Value> held;
    lua_State* script = handle();
    if (!script) return held;
    lua_rawgeti(script, LUA_REGISTRYINDEX, handlesSlot);
    // Only the value is popped after each round; `lua_next` needs the key to go on.
    for (lua_pushnil(script); lua_next(script, -2); lua_pop(script, 1))
        if (Object* object = objectAt(script, -1); object && !object->isDestroyed()) held.emplace_back(object);
    lua_pop(script, 1);
    return held;
}

void ScriptState::replaceObject(Object& old, Object& successor) {
    for (ScriptState* state : all_) {
        lua_State* script = state->handle();
        if (!script) continue;
        lua_rawgeti(script, LUA_REGISTRYINDEX, handlesSlot);
        lua_pushlightuserdata(script, &old);
        lua_rawget(script, -2);
        if (auto* handle = const_cast<Handle*>(handleAt(script, -1))) {
            // Before the old object is released, because that may have held the last reference to
            // the successor.
            successor.retain();
            // The old object may be gone after this; below, only its address is used.
            std::exchange(handle->object, &successor)->release();
            // The successor may be of another class, and the handle answers by its metatable.
            pushMetatable(script, successor.classInfo());
            lua_setmetatable(script, -2);
            lua_pushlightuserdata(script, &successor);
            lua_pushvalue(script, -2);
            lua_rawset(script, -4);
            lua_pushlightuserdata(script, &old);  // its address will be another object's
            lua_pushnil(script);
            lua_rawset(script, -4);
        }
        lua_pop(script, 2);
    }
}

// Null for anything but a handle. A destroyed object is returned like any other, so callers have
// to ask `isDestroyed` themselves, as `heldObjects` does.
Object* ScriptState::objectAt(lua_State* script, int index) {
    const Handle* handle = handleAt(script, index);
    return handle ? handle->object : nullptr;
}

}  // namespace dorvo
