#pragma once
#include <cstdint>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/object/Callback.h"
#include "engine/object/Collections.h"
#include "engine/object/Enumeration.h"
#include "engine/object/Value.h"

struct lua_State;

namespace dorvo {

class ClassInfo;
class Operation;
class ScriptFunction;

/// The kinds by which overloads are told apart.
enum class ParameterKind : std::uint8_t {
    // clang-format off
    any, flag, number, text, vector2, vector3, vector4, quaternion, color, rect, object, function, list, rest
    // clang-format on
};

struct Parameter {
    ParameterKind kind;
    bool optional = false;
    const ClassInfo& (*classInfo)() = nullptr;  // of an object
    const Parameter* item = nullptr;            // of a list: what it holds
};
using Parameters = std::span<const Parameter>;

/// What a described operation was called with, and where its answer goes: a script's stack or a list of values.
///
/// Readers count arguments from 0 and fail with an `ArgumentError` that names operation and argument. They refuse 0/0
/// and infinity, also within a vector, unless the operation `takesAnyNumber`: once kept, such a value stays for good.
class Call {
public:
    /// From C++, by name.
    Call(const Operation& operation, const std::vector<Value>& arguments)
        : operation_(&operation), values_(&arguments) {}
    /// The items of a list that `outer` was called with.
    Call(const Operation& item, const std::vector<Value>& items, const Call& outer)
        : operation_(&item), outer_(&outer), values_(&items) {}
    /// From a script: its arguments start at stack index `first`.
    Call(const Operation& operation, lua_State* script, int first, int count)
        : operation_(&operation), script_(script), first_(first), count_(count) {}

    int count() const { return script_ ? count_ : static_cast<int>(values_->size()); }
    bool isNone(int index) const;

    bool flag(int index) const;
    double number(int index) const;
    float single(int index) const;
    std::int64_t whole(int index, std::int64_t lowest, std::int64_t highest) const;
    std::string text(int index) const;
    Bytes bytes(int index) const;
    Value value(int index) const;
    /// A vector, rotation, colour or rectangle that can serve as one of this kind.
    Value small(int index, ParameterKind kind) const;
    /// One of the numbers that an enumeration has a name for.
    std::int32_t choice(int index, const Enumeration& enumeration) const;
    /// None for nil and for a destroyed object; fails when it is of another class.
    Object* object(int index, const ClassInfo& wanted) const;
    Ref<ScriptFunction> function(int index) const;
    /// The `Callback` in a `NativeCallback` of this signature; none for anything else.
    const void* nativeCallback(int index, void (*invoke)(const void*, Call&)) const;
    Ref<List> list(int index) const;

    void answer(bool value);
    void answer(double value);
    void answer(std::int64_t value);
    void answer(std::string_view text);
    void answer(const Bytes& bytes);
    void answer(const Value& value);
    void answerObject(Object* object);
    /// As a `List`. What a script does to the list of a property is done to the property.
    void answerList(std::vector<Value> values);

    /// What a call from C++ answered.
    Value takeAnswer() { return std::move(answer_); }
    /// How many results stand on the script's stack.
    int answered() const { return answered_; }

    /// Fails when there are too few or too many arguments.
    void checkCount() const;
    /// The overload that serves these arguments best.
    static const Operation& pick(const struct Overloads& overloads, const std::vector<Value>& arguments);

    [[noreturn]] void fail(int index, std::string_view wanted) const;

private:
    friend class Operation;
    double anyNumber(int index) const;
    void requireFinite(int index, bool isFinite) const;

    const Operation* operation_;
    const Call* outer_ = nullptr;
    Object* self_ = nullptr;
    const std::vector<Value>* values_ = nullptr;
    lua_State* script_ = nullptr;
    int first_ = 0;
    int count_ = 0;
    int answered_ = 0;
    Value answer_;
    mutable std::vector<Value> kept_;  // objects made for this call alone
};

/// Calls a script function with values and answers its first result.
Value callScriptFunction(const Ref<ScriptFunction>& function, const std::vector<Value>& arguments);

bool isScriptFunction(const Object* target);

template <class T>
Value toValue(const T& value) {
    if constexpr (std::is_base_of_v<Object, T>)
        return Value(const_cast<T*>(&value));
    else if constexpr (std::is_same_v<T, Arguments>)
        return create<List>(std::vector<Value>(value));
    else
        return Value(value);
}

/// How a C++ type crosses to and from scripts and values. A new type that scripts should see gets one of these.
template <class T, class>
struct Convert;

template <>
struct Convert<bool> {
    static constexpr Parameter parameter{ParameterKind::flag};
    static bool read(const Call& call, int index) { return call.flag(index); }
    static void write(Call& call, bool value) { call.answer(value); }
};

template <>
struct Convert<double> {
    static constexpr Parameter parameter{ParameterKind::number};
    static double read(const Call& call, int index) { return call.number(index); }
    static void write(Call& call, double value) { call.answer(value); }
};

template <>
struct Convert<float> {
    static constexpr Parameter parameter{ParameterKind::number};
    static float read(const Call& call, int index) { return call.single(index); }
    static void write(Call& call, float value) { call.answer(Value(value)); }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>>> {
    static constexpr Parameter parameter{ParameterKind::number};
    static T read(const Call& call, int index) {
        if constexpr (sizeof(T) == 8)
            return static_cast<T>(call.whole(index, INT64_MIN, INT64_MAX));
        else
            return static_cast<T>(call.whole(index, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    }
    static void write(Call& call, T value) {
        if constexpr (sizeof(T) <= 4 && std::is_signed_v<T>)
            call.answer(Value(static_cast<std::int32_t>(value)));
        else
            call.answer(static_cast<std::int64_t>(value));
    }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_enum_v<T>>> {
    static constexpr Parameter parameter{ParameterKind::number};
    static T read(const Call& call, int index) {
        if constexpr (takesAnyNumber<T>)
            return static_cast<T>(call.whole(index, INT32_MIN, INT32_MAX));
        else
            return static_cast<T>(call.choice(index, Enumeration::of<T>()));
    }
    static void write(Call& call, T value) { call.answer(Value(static_cast<std::int32_t>(value))); }
};

template <>
struct Convert<std::string> {
    static constexpr Parameter parameter{ParameterKind::text};
    static std::string read(const Call& call, int index) { return call.text(index); }
    static void write(Call& call, const std::string& value) { call.answer(std::string_view(value)); }
};

/// Only as a parameter: the text lives as long as the call.
template <>
struct Convert<std::string_view> : Convert<std::string> {};

template <>
struct Convert<Bytes> {
    static constexpr Parameter parameter{ParameterKind::text};
    static Bytes read(const Call& call, int index) { return call.bytes(index); }
    static void write(Call& call, const Bytes& value) { call.answer(value); }
};

template <>
struct Convert<Value> {
    static constexpr Parameter parameter{ParameterKind::any};
    static Value read(const Call& call, int index) { return call.value(index); }
    static void write(Call& call, const Value& value) { call.answer(value); }
};

/// The small value types all cross as a `Value`.
template <class T, ParameterKind kind, T (Value::*take)() const>
struct ConvertSmall {
    static constexpr Parameter parameter{kind};
    static T read(const Call& call, int index) { return (call.small(index, kind).*take)(); }
    static void write(Call& call, const T& value) { call.answer(Value(value)); }
};
template <>
struct Convert<Vector2> : ConvertSmall<Vector2, ParameterKind::vector2, &Value::vector2> {};
template <>
struct Convert<Vector3> : ConvertSmall<Vector3, ParameterKind::vector3, &Value::vector3> {};
template <>
struct Convert<Vector4> : ConvertSmall<Vector4, ParameterKind::vector4, &Value::vector4> {};
template <>
struct Convert<Quaternion> : ConvertSmall<Quaternion, ParameterKind::quaternion, &Value::quaternion> {};
template <>
struct Convert<Color> : ConvertSmall<Color, ParameterKind::color, &Value::color> {};
template <>
struct Convert<Color32> {
    static constexpr Parameter parameter{ParameterKind::color};
    static Color32 read(const Call& call, int index) { return Convert<Color>::read(call, index); }
    static void write(Call& call, const Color32& value) { call.answer(Value(Color(value))); }
};
template <>
struct Convert<Rect> : ConvertSmall<Rect, ParameterKind::rect, &Value::rect> {};

template <class T>
const ClassInfo& classOf();

/// Objects may be none.
template <class T>
struct Convert<Ref<T>> {
    static constexpr Parameter parameter{ParameterKind::object, false, &classOf<T>};
    static Ref<T> read(const Call& call, int index) {
        Object* object = call.object(index, classOf<T>());
        if (object) object->retain();
        return Ref<T>(object, typename Ref<T>::Adopt{});  // so that `T` may be only declared
    }
    static void write(Call& call, const Ref<T>& value) { call.answerObject(value.object()); }
};

/// An operation that takes `T&` can't do without the object.
template <class T>
struct Convert<T&, std::enable_if_t<std::is_base_of_v<Object, T>>> {
    static constexpr Parameter parameter{ParameterKind::object, false, &classOf<T>};
    static T& read(const Call& call, int index) {
        Object* object = call.object(index, classOf<T>());
        if (!object) call.fail(index, "an object");
        return static_cast<T&>(*object);
    }
    static void write(Call& call, T& value) { call.answerObject(&value); }
};

/// May be left out at the end of a call; absent is nil to scripts.
template <class T>
struct Convert<std::optional<T>> {
    static constexpr Parameter parameter{Convert<T>::parameter.kind, true, Convert<T>::parameter.classInfo,
                                         Convert<T>::parameter.item};
    static std::optional<T> read(const Call& call, int index) {
        if (index >= call.count() || call.isNone(index)) return std::nullopt;
        return Convert<T>::read(call, index);
    }
    static void write(Call& call, const std::optional<T>& value) {
        if (value)
            Convert<T>::write(call, *value);
        else
            call.answer(Value());
    }
};

/// A script hands in a table or a `List` and gets a `List`.
template <class T>
struct Convert<std::vector<T>, std::enable_if_t<!std::is_same_v<T, std::uint8_t>>> {
    static constexpr Parameter parameter{ParameterKind::list, false, nullptr, &Convert<T>::parameter};
    static std::vector<T> read(const Call& call, int index);
    static void write(Call& call, const std::vector<T>& values);
};

/// All arguments from here on.
template <>
struct Convert<Arguments> {
    static constexpr Parameter parameter{ParameterKind::rest, true};
    static Arguments read(const Call& call, int index) {
        Arguments values;
        for (; index < call.count(); ++index) values.push_back(call.value(index));
        return values;
    }
    static void write(Call& call, const Arguments& values) {
        call.answerObject(create<List>(std::vector<Value>(values)).behind());
    }
};

/// A callback of C++, as a script reads it from a property: it can be called like a function, and put back.
class NativeCallback : public Object {
public:
    using Invoke = void (*)(const void* callback, Call& call);
    NativeCallback(std::shared_ptr<const void> callback, Invoke invoke, const Parameters& parameters)
        : callback(std::move(callback)), invoke(invoke), parameters(parameters) {}
    static void describe(ClassOf<NativeCallback>& it);

    const std::shared_ptr<const void> callback;
    const Invoke invoke;  // one a signature
    const Parameters& parameters;
};

/// A script's function arrives as a callback. The same function with the same table makes an equal one.
template <class R, class... A>
struct Convert<Callback<R(A...)>> {
    static constexpr Parameter parameter{ParameterKind::function};
    static Callback<R(A...)> read(const Call& call, int index);
    static void write(Call& call, const Callback<R(A...)>& value);
};

}  // namespace dorvo
