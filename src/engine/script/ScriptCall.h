#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/script/ScriptState.h"

namespace dorvo {

/// One protected call of a script function, argument by argument.
///
///     ScriptCall call(state, "Shop.price");
///     if (!call) return 0;
///     call.push(item);
///     call.run();
///     return call.int32();
///
/// However it ends, the stack is then as it was before. Calls nest.
class ScriptCall {
public:
    /// Empty when there is no state or no such function. The name is dotted and global, as for `ScriptState::function`.
    ScriptCall(ScriptState* state, std::string_view dottedName);
    explicit ScriptCall(const ScriptFunction& function);
    ~ScriptCall();
    ScriptCall(const ScriptCall&) = delete;

    explicit operator bool() const { return script_; }

    void push(std::nullptr_t);
    void push(bool value);
    void push(double value);
    void push(float value) { push(static_cast<double>(value)); }
    void push(std::int32_t value) { push(static_cast<double>(value)); }
    void push(std::int64_t value) { push(Value(value)); }
    void push(std::string_view text);
    void push(const std::string& text) { push(std::string_view(text)); }
    void push(const char* text);
    void push(const std::optional<std::string>& text);
    void push(const Value& value);
    void push(Object* object);
    void push(const void*) = delete;  // it would become `true`
    void push(const Object& object) { push(const_cast<Object*>(&object)); }
    template <class T>
    void push(const Ref<T>& object) {
        push(object.object());
    }
    /// They arrive as one `List`.
    void push(const Arguments& values);

    /// Fails with a `ScriptError` that names what went wrong and where.
    void run();

    // The first result. Each fails with a `ScriptError` when that is of another kind.
    Value value() const;
    bool flag() const;
    /// None for nil; numbers as their text.
    std::optional<std::string> text() const;
    /// Fractions are cut off, what is out of range is clamped, and what isn't a number is 0.
    std::int32_t int32() const;
    std::int64_t int64() const;
    float single() const;
    /// None for nil.
    Ref<Object> object(const ClassInfo& wanted) const;

private:
    [[noreturn]] void fail(std::string_view wanted) const;
    double number() const;

    std::string_view name_;
    std::optional<ScriptState::Use> use_;
    lua_State* script_ = nullptr;
    int top_ = 0;  // the stack up to here is somebody else's
    int function_ = 0;
};

}  // namespace dorvo
