#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

using Bytes = std::vector<std::uint8_t>;
/// The same bytes as characters, without a copy.
inline std::string_view view(const Bytes& bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }

/// The one dynamic type: event data, timer arguments, queue messages, reflection, JSON records and scripts use it.
/// Whole numbers and fractions stay apart, and so do their widths. Lists, dictionaries, script functions and script
/// tables are objects (`List`, `Dictionary`, `ScriptFunction`, `ScriptTable`), shared by reference.
class Value {
public:
    enum class Kind : std::uint8_t {
        // clang-format off
        none, flag, int32, int64, single, real, text, bytes, vector2, vector3, vector4, quaternion, color, rect, object
        // clang-format on
    };

    Value() = default;
    Value(std::nullptr_t) {}
    Value(bool value) : kind_(Kind::flag) { data_.flag = value; }
    Value(std::int32_t value) : kind_(Kind::int32) { data_.whole = value; }
    Value(std::uint32_t value) : kind_(Kind::int64) { data_.whole = value; }
    Value(std::int64_t value) : kind_(Kind::int64) { data_.whole = value; }
    Value(long long value) : Value(static_cast<std::int64_t>(value)) {}
    Value(std::uint64_t value) : Value(static_cast<std::int64_t>(value)) {}
    Value(float value) : kind_(Kind::single) { data_.real = value; }
    Value(double value) : kind_(Kind::real) { data_.real = value; }
    Value(const char* text);
    Value(std::string_view text);
    Value(std::string text);
    Value(const std::optional<std::string>& text);
    Value(Bytes bytes);
    Value(Vector2 value);
    Value(Vector3 value);
    Value(Vector4 value);
    Value(Quaternion value);
    Value(Color value);
    Value(Rect value);
    Value(Object* object);
    /// Any other pointer would become `true`: a const object, or one of a class that is only declared.
    Value(const void*) = delete;
    template <class T>
    Value(const Ref<T>& object) : Value(object.object()) {}
    Value(const Value& other);
    Value(Value&& other) noexcept;
    ~Value();
    Value& operator=(Value other) noexcept;

    Kind kind() const { return kind_; }
    /// True for nothing and for a destroyed object.
    bool isNone() const;
    bool isNumber() const { return kind_ >= Kind::int32 && kind_ <= Kind::real; }
    bool isText() const { return kind_ == Kind::text; }

    // Each answers its fallback when the value is of another kind. Any number answers as any width: fractions are
    // cut off, what is out of range is clamped, and what isn't a number is 0.
    bool flag(bool fallback = false) const;
    std::int32_t int32(std::int32_t fallback = 0) const;
    std::int64_t int64(std::int64_t fallback = 0) const;
    float single(float fallback = 0) const { return static_cast<float>(real(fallback)); }
    double real(double fallback = 0) const;
    /// The text itself, empty for any other kind. `toText` writes every kind.
    const std::string& text() const;
    const Bytes& bytes() const;
    Vector2 vector2() const;
    Vector3 vector3() const;
    Vector4 vector4() const;
    Quaternion quaternion() const;
    Color color() const;
    Rect rect() const;
    /// The object, destroyed or not; none for any other kind.
    Ref<Object> object() const;
    template <class T>
    Ref<T> as() const {
        return Ref<T>(dynamic_cast<T*>(object().behind()));
    }

    /// The value as people read it: numbers in their shortest form, "True" and "False", "" for none.
    std::string toText() const;

    /// Same kind and same content; numbers compare by value whatever their width; objects by identity.
    friend bool operator==(const Value& a, const Value& b);

private:
    struct Boxed;  // a shared text or byte list
    union {
        bool flag;
        std::int64_t whole;
        double real;
        float floats[4];
        Boxed* boxed;
        Object* object;
    } data_{.whole = 0};
    Kind kind_ = Kind::none;
};

/// Any number of values, as timers, log lines and hooks take them.
class Arguments : public std::vector<Value> {
public:
    using std::vector<Value>::vector;
    /// The value at an index; none past the end.
    const Value& at(std::size_t index) const;
};

}  // namespace dorvo
