/*
 * Reads the arguments of one call, from a Lua stack or from a vector of values, as the C++ types
 * an operation wants, and sends its answer back to the same side. Readers count arguments from 0,
 * and those that can't serve a value end in `fail`, which throws an `ArgumentError` instead of
 * returning. For named calls with several forms, `pick` first scores the arguments against each
 * form, and `checkCount` then refuses a wrong number of them before the operation runs. A script's
 * answers are pushed and counted, while a C++ caller's answer waits in `answer_` until it is
 * taken.
 */
#include "engine/object/Call.h"

#include <algorithm>
#include <cmath>
#include <lua.hpp>

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/object/Text.h"
#include "engine/script/ScriptState.h"

namespace dorvo {
namespace {

// The number of the kind is the index here, so entries must stand in the order of `Value::Kind`,
// and a new kind needs its text at the same position.
std::string_view kindName(Value::Kind kind) {
    static constexpr std::string_view names[] = {"none",     "a flag",     "a number", "a number",    "a number",
                                                 "a number", "a text",     "bytes",    "a vector",    "a vector",
                                                 "a vector", "a rotation", "a colour", "a rectangle", "an object"};
    return names[static_cast<int>(kind)];
}

// A table is asked for first, as it would otherwise be named by its class. A number or vector that
// isn't finite is written out, so that a message can say which value was refused and not just "a
// number".
std::string describeArgument(const Value& value) {
    if (value.as<ScriptTable>()) return "a table";
    if (value.kind() == Value::Kind::object) return "a " + value.object().behind()->classInfo().name;
    if (value.isNumber() ? !isFinite(value.single()) : !isFinite(value.vector4())) return value.toText();
    return std::string(kindName(value.kind()));
}

/// How well a value serves a parameter: 0 not at all, 2 exactly.
int fit(const Parameter& parameter, const Value& value) {
    using K = Value::Kind;
    // An object value that counts as none is scored like nil, so it fits wherever nil does.
    K kind = value.kind();
    auto exactly = [&](bool fits) { return fits ? 2 : 0; };
    if (kind == K::object && value.isNone()) kind = K::none;
    switch (parameter.kind) {
        case ParameterKind::rest: return 1;
        case ParameterKind::any: return 1;
        case ParameterKind::flag: return exactly(kind == K::flag);
        case ParameterKind::number: return exactly(value.isNumber());
        // Nil fits a text, but only with 1, so a form that takes the given kind exactly still
        // wins.
        case ParameterKind::text: return kind == K::none ? 1 : exactly(kind == K::text || kind == K::bytes);
        // The two vector kinds stand in for each other at 1, which leaves the win to a form with
        // the exact kind.
        case ParameterKind::vector2: return kind == K::vector2 ? 2 : kind == K::vector3 ? 1 : 0;
        case ParameterKind::vector3: return kind == K::vector3 ? 2 : kind == K::vector2 ? 1 : 0;
        case ParameterKind::vector4: return exactly(kind == K::vector4);
        case ParameterKind::quaternion: return kind == K::quaternion ? 2 : kind == K::vector4 ? 1 : 0;
        case ParameterKind::color: return kind == K::color ? 2 : kind == K::vector4 ? 1 : 0;
        case ParameterKind::rect: return exactly(kind == K::rect);
        case ParameterKind::object: {
            if (kind == K::none) return 1;
            if (kind != K::object) return 0;
            const ClassInfo& wanted = parameter.classInfo();
            const ClassInfo& given = value.object().behind()->classInfo();
            // The very class earns 3 and a derived one 2, so among forms for a base and for a
            // derived class, a derived object gets the derived form.
            return &given == &wanted ? 3 : exactly(wanted.isClassOf(*value.object().behind()));
        }
        case ParameterKind::function:
            return kind == K::none ? 1 : exactly(value.as<ScriptFunction>() || value.as<NativeCallback>());
        case ParameterKind::list:
            return kind == K::none
                       ? 1
                       : exactly(kind == K::object && (value.as<List>().behind() || value.as<ScriptTable>().behind()));
    }
    return 0;
}

}  // namespace

// For an item of a list the message names the outer operation, because that is what the caller
// wrote. The index is shown from 1: index 1 of a text reads "argument 2 must be a number, not a
// text".
void Call::fail(int index, std::string_view wanted) const {
    const Operation& called = *(outer_ ? outer_ : this)->operation_;
    std::string text = called.owner ? called.owner->name + "." : "";
    text += called.name + (outer_ ? ": item " : ": argument ") + std::to_string(index + 1);
    text += " must be " + std::string(wanted);
    text += index < count() ? ", not " + describeArgument(value(index)) : ", and is missing";
    throw ArgumentError(text);
}

bool Call::isNone(int index) const {
    if (index >= count()) return true;
    return script_ ? lua_isnoneornil(script_, first_ + index) : (*values_)[index].isNone();
}

bool Call::flag(int index) const {
    if (script_) {
        // The type is tested first since `lua_toboolean` takes everything but nil and false as
        // true, even 0.
        if (index >= count_ || !lua_isboolean(script_, first_ + index)) fail(index, "true or false");
        return lua_toboolean(script_, first_ + index);
    }
    if (index >= count() || (*values_)[index].kind() != Value::Kind::flag) fail(index, "true or false");
    return (*values_)[index].flag();
}

void Call::requireFinite(int index, bool isFinite) const {
    // Items of a list follow the outer operation's `takesAnyNumber`, as their own operation only
    // describes the item.
    if (!isFinite && !(outer_ ? outer_ : this)->operation_->takesAnyNumber) fail(index, "finite");
}

double Call::number(int index) const {
    double number = anyNumber(index);
    requireFinite(index, isFinite(number));
    return number;
}

float Call::single(int index) const {
    // Narrowed before the check, because a finite double such as 1e300 has no finite float.
    auto number = static_cast<float>(anyNumber(index));
    requireFinite(index, isFinite(number));
    return number;
}

double Call::anyNumber(int index) const {
    if (script_) {
        if (index < count_) {
            double number = lua_tonumber(script_, first_ + index);
            // `lua_tonumber` answers 0 both for a real 0 and for what isn't a number, so only a 0
            // needs the second question. Texts that Lua can convert, such as "12", pass too.
            if (number != 0 || lua_isnumber(script_, first_ + index)) return number;
        }
    } else if (index < count() && (*values_)[index].isNumber()) {
        return (*values_)[index].real();
    }
    // 64-bit numbers of a script are values of their own kind.
    if (index < count() && value(index).isNumber()) return value(index).real();
    fail(index, "a number");
}

std::int64_t Call::whole(int index, std::int64_t lowest, std::int64_t highest) const {
    std::int64_t whole;
    // A missing argument and a call from C++ both count as `LUA_TNONE` and take the branch that
    // reads a `Value`.
    int type = script_ && index < count_ ? lua_type(script_, first_ + index) : LUA_TNONE;
    if (type == LUA_TNUMBER || type == LUA_TSTRING) {
        // A text of digits may have more of them than a number keeps.
        std::optional<std::int64_t> digits;
        if (type == LUA_TSTRING) digits = text::to<std::int64_t>(ScriptState::textAt(script_, first_ + index));
        // Without digits, the text or number goes through a double, whose fraction the cast below
        // drops: 2.7 becomes 2.
        double number = digits ? 0 : anyNumber(index);
        // The upper bound is left out because 2^63 no longer fits in 64 bits. The test is negated
        // so that 0/0 fails as well; casting such a number would be undefined.
        if (!(number >= -9223372036854775808.0 && number < 9223372036854775808.0)) fail(index, "a whole number");
        whole = digits ? *digits : static_cast<std::int64_t>(number);
    } else {
        Value given = value(index);
        if (!given.isNumber()) fail(index, "a number");
        if (std::isnan(given.real()) || std::isinf(given.real())) fail(index, "a whole number");
        whole = given.int64();
    }
    // Masks and colours are written as unsigned numbers.
    if (highest == INT32_MAX && whole > highest && whole <= UINT32_MAX) return static_cast<std::int32_t>(whole);
    // Both bounds are allowed values. A 64-bit caller passes the full range, so this refuses
    // nothing for it.
    if (whole < lowest || whole > highest)
        fail(index, "a whole number from " + std::to_string(lowest) + " to " + std::to_string(highest));
    return whole;
}

std::string Call::text(int index) const {
    if (script_) {
        int type = index < count_ ? lua_type(script_, first_ + index) : LUA_TNONE;
        // Nil reads as an empty text, but a missing argument has type `LUA_TNONE` and fails on the
        // next line.
        if (type == LUA_TNIL) return {};
        // The last test lets 64-bit numbers through, which are neither a string nor a number to
        // Lua.
        if (type != LUA_TSTRING && type != LUA_TNUMBER && !value(index).isNumber()) fail(index, "a text");
        return ScriptState::textAt(script_, first_ + index);
    }
    if (index >= count()) fail(index, "a text");
    const Value& value = (*values_)[index];
    // Bytes are copied one by one into the string, zeros included, and never go through `toText`.
    if (value.kind() == Value::Kind::bytes) return {value.bytes().begin(), value.bytes().end()};
    if (!value.isText() && !value.isNumber() && !value.isNone()) fail(index, "a text");
    return value.toText();
}

Bytes Call::bytes(int index) const {
    // A byte value is handed over without the detour through a string. The rest follows the rules
    // of `text`, with its failures.
    if (!script_ && index < count() && (*values_)[index].kind() == Value::Kind::bytes) return (*values_)[index].bytes();
    std::string content = text(index);
    return {content.begin(), content.end()};
}

Value Call::value(int index) const {
    // A missing argument is an empty value here and no failure, so callers that need one must test
    // for it themselves.
    if (index >= count()) return {};
    return script_ ? ScriptState::read(script_, first_ + index) : (*values_)[index];
}

Value Call::small(int index, ParameterKind kind) const {
    using K = Value::Kind;
    Value given = value(index);
    K is = given.kind();
    switch (kind) {
        case ParameterKind::quaternion:
            if (is != K::quaternion && is != K::vector4) fail(index, "a rotation");
            break;
        case ParameterKind::color:
            if (is != K::color && is != K::vector4 && is != K::vector3) fail(index, "a colour");
            break;
        case ParameterKind::rect:
            if (is != K::rect && is != K::vector4) fail(index, "a rectangle");
            break;
        default:
            // Relies on `vector2` to `vector4` standing next to each other in `Value::Kind`. Any
            // of them passes for any vector parameter, which is looser than `fit`; a colour passes
            // only for a `vector4`.
            if ((is < K::vector2 || is > K::vector4) && (is != K::color || kind != ParameterKind::vector4))
                fail(index, "a vector");
    }
    requireFinite(index, isFinite(given.vector4()));
    return given;
}

std::int32_t Call::choice(int index, const Enumeration& enumeration) const {
    // The full 32-bit range is read first, so a number outside the enumeration fails with the list
    // of its names and not with a range.
    auto number = static_cast<std::int32_t>(whole(index, INT32_MIN, INT32_MAX));
    if (!enumeration.has(number)) fail(index, "one of " + enumeration.toText());
    return number;
}

// Nil gives null, but an argument left out altogether fails, as does an object of another class.
Object* Call::object(int index, const ClassInfo& wanted) const {
    if (index >= count()) fail(index, "a " + wanted.name);
    Object* object = nullptr;
    if (script_) {
        if (lua_isnil(script_, first_ + index)) return nullptr;
        object = ScriptState::objectAt(script_, first_ + index);
    } else if ((*values_)[index].kind() == Value::Kind::object) {
        object = (*values_)[index].object().behind();
    }
    if (!object) {
        Value given = value(index);
        object = given.object().behind();  // a script's functions and tables become objects here
        if (object && wanted.isClassOf(*object)) {
            // The caller gets a bare pointer, so the call keeps a reference to the newly made
            // object; otherwise it could lose its last one on return.
            kept_.push_back(std::move(given));
            return object;
        }
        // Reached by a C++ nil and by an object that counts as none; only a real value of the
        // wrong kind fails below.
        if (given.isNone()) return nullptr;
        fail(index, "a " + wanted.name);
    }
    if (!wanted.isClassOf(*object)) fail(index, "a " + wanted.name);
    return object;
}

// Unlike `object` and `list`, this refuses nil too.
Ref<ScriptFunction> Call::function(int index) const {
    Ref<ScriptFunction> function = value(index).as<ScriptFunction>();
    if (!function) fail(index, "a function");
    return function;
}

const void* Call::nativeCallback(int index, NativeCallback::Invoke invoke) const {
    // Functions and tables stop here, before `value` would make objects of them.
    if (script_ && lua_type(script_, first_ + index) != LUA_TUSERDATA) return nullptr;
    Ref<NativeCallback> native = value(index).as<NativeCallback>();
    // Equal `invoke` pointers mean the same signature, which lets the caller cast the result back.
    // The pointer is only good while the `NativeCallback` lives.
    return native && native->invoke == invoke ? native->callback.get() : nullptr;
}

Ref<List> Call::list(int index) const {
    Value given = value(index);
    if (given.isNone()) return nullptr;
    // A `List` is passed on as the same object, while a table is turned into one by `toList`.
    if (Ref<List> list = given.as<List>()) return list;
    if (Ref<ScriptTable> table = given.as<ScriptTable>()) return table->toList();
    fail(index, "a list");
}

void Call::answer(const Value& value) {
    // Each answer raises the count once, to match what is pushed. From C++ a later answer replaces
    // the earlier one.
    ++answered_;
    if (script_)
        ScriptState::push(script_, value);
    else
        answer_ = value;
}
void Call::answer(bool value) {
    ++answered_;
    if (script_)
        lua_pushboolean(script_, value);
    else
        answer_ = value;
}
void Call::answer(double value) {
    ++answered_;
    if (script_)
        lua_pushnumber(script_, value);
    else
        answer_ = value;
}
// Goes through `Value` to stay a 64-bit number of its own kind, and leaves the counting to that
// overload; counting here too would report two results for one.
void Call::answer(std::int64_t value) { answer(Value(value)); }
void Call::answer(std::string_view text) {
    ++answered_;
    if (script_)
        lua_pushlstring(script_, text.data(), text.size());
    else
        answer_ = text;
}
void Call::answer(const Bytes& bytes) {
    // A script gets a Lua string with the same content, a C++ caller a value that is still bytes.
    if (script_)
        answer(std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size()));
    else
        answer(Value(bytes));
}
void Call::answerObject(Object* object) {
    ++answered_;
    if (script_)
        ScriptState::pushObject(script_, object);
    else
        answer_ = object;
}

void Call::answerList(std::vector<Value> values) {
    Ref<List> list = create<List>(std::move(values));
    // `property` is set just for getters of properties that also have a setter, so the list of a
    // read-only property stays a plain one.
    if (script_ && operation_->property) list->standFor(self_, *operation_->property);
    answerObject(list.behind());
}

bool isScriptFunction(const Object* target) { return dynamic_cast<const ScriptFunction*>(target); }

void NativeCallback::describe(ClassOf<NativeCallback>& it) {
    it.extends<Object>();
    it.operation(
        "Invoke", +[](NativeCallback& self, Arguments arguments) {
            // This operation lives only for the call and gives it a name for messages and the
            // parameters to check against. `Call` keeps pointers to it and to the arguments, so
            // both must outlive it.
            Operation signature("the callback", {nullptr, self.parameters});
            Call call(signature, arguments);
            call.checkCount();
            self.invoke(self.callback.get(), call);
            return call.takeAnswer();
        });
}

const Operation& Call::pick(const Overloads& overloads, const std::vector<Value>& arguments) {
    // A single form is not scored, so that `checkCount` and the readers can name the exact
    // argument that is wrong.
    if (overloads.operations.size() == 1) return overloads.operations.front();
    const Operation* best = nullptr;
    int bestScore = -1;
    for (const Operation& operation : overloads.operations) {
        if (!operation.takes(arguments.size())) continue;
        Parameters parameters = *operation.parameters;
        // Fit counts double, so this one point only settles ties, against forms that end in a
        // rest. For a number, a form with a number parameter scores 1 + 2 * 2 = 5 and one that
        // takes anything 1 + 1 * 2 = 3.
        int score = !parameters.empty() && parameters.back().kind == ParameterKind::rest ? 0 : 1;
        for (std::size_t i = 0; i < parameters.size(); ++i) {
            if (parameters[i].kind == ParameterKind::rest) break;
            int points = i < arguments.size() ? fit(parameters[i], arguments[i]) : 0;
            // An optional parameter that is left out or given nil still earns a point, where `fit`
            // alone would rule the form out.
            if (points == 0 && parameters[i].optional && (i >= arguments.size() || arguments[i].isNone())) points = 1;
            if (points == 0) {
                score = -1;
                break;
            }
            score += points * 2;
        }
        // Only a higher score replaces the best, so of equal forms the one described first wins. A
        // form that doesn't fit has -1 and can't be chosen.
        if (score > bestScore) best = &operation, bestScore = score;
    }
    if (best) return *best;
    const Operation& first = overloads.operations.front();
    // If all forms have equally many parameters and none takes this count, the number is the real
    // mistake, and `checkCount` words it better than a list of kinds.
    bool isCountWrong = std::ranges::all_of(overloads.operations, [&](const Operation& one) {
        return one.parameters->size() == first.parameters->size() && !one.takes(arguments.size());
    });
    if (isCountWrong) return first;  // the call says so
    std::string given;
    for (const Value& argument : arguments) given += (given.empty() ? "" : ", ") + describeArgument(argument);
    const ClassInfo* owner = first.owner;
    throw ArgumentError((owner ? owner->name + "." : "") + overloads.name + ": no form takes (" + given + ")");
}

void Call::checkCount() const {
    if (operation_->takes(count())) return;
    // The message gives the full number of parameters, optional ones included.
    std::size_t most = operation_->parameters->size();
    throw ArgumentError((operation_->owner ? operation_->owner->name + "." : "") + operation_->name + " takes " +
                        std::to_string(most) + (most == 1 ? " argument, not " : " arguments, not ") +
                        std::to_string(count()));
}
DORVO_CLASS(NativeCallback);

}  // namespace dorvo
