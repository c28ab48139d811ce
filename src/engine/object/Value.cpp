/*
 * Implements a tagged union: `kind_` tells which member of `data_` is in use, and every reader
 * checks it first. Texts and byte lists sit in a counted `Boxed` that copies share, and objects
 * are kept by their own `retain` and `release`. Copying adds a reference, the destructor gives it
 * back, and moving hands it over by setting the source to none. The getters convert between
 * related kinds, while `toText` and `==` handle each kind in turn.
 */
#include "engine/object/Value.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/object/Text.h"

namespace dorvo {

// The count starts at one, for the value that creates it. `kind_` tells which of the two contents
// is used. Copies share the box, so its content must not change after construction.
struct Value::Boxed {
    std::atomic<int> references{1};
    std::string text;
    Bytes bytes;
};

namespace {

// Cuts off the fraction, 2.9 to 2 and -2.9 to -2. The limits come before the cast because casting
// a double that doesn't fit is undefined.
template <class T>
T clamped(double number) {
    if (std::isnan(number)) return 0;
    if (number <= static_cast<double>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
    // The largest int64 rounds up to 2^63 as a double, which no longer fits. `>=` catches exactly
    // that number, where `>` would let it reach the cast.
    if (number >= static_cast<double>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
    return static_cast<T>(number);
}

std::string joined(std::initializer_list<float> numbers) {
    std::string text = "(";
    // A length above 1 means that a number already follows the bracket, as in "(1, 2.5)".
    for (float number : numbers) text += (text.size() > 1 ? ", " : "") + text::of(number);
    return text + ")";
}

}  // namespace

Value::Value(std::string text) : kind_(Kind::text) {
    data_.boxed = new Boxed;
    data_.boxed->text = std::move(text);
}
Value::Value(const char* text) {
    // A null pointer leaves the value none, whereas "" makes a text that is empty.
    if (text) *this = Value(std::string(text));
}
Value::Value(std::string_view text) : Value(std::string(text)) {}
Value::Value(const std::optional<std::string>& text) {
    if (text) *this = Value(*text);
}
Value::Value(Bytes bytes) : kind_(Kind::bytes) {
    data_.boxed = new Boxed;
    data_.boxed->bytes = std::move(bytes);
}

// The floats not named become 0. `vector4` reads all four whatever the kind, so the shorter
// vectors rely on this.
Value::Value(Vector2 v) : data_{.floats = {v.x, v.y}}, kind_(Kind::vector2) {}
Value::Value(Vector3 v) : data_{.floats = {v.x, v.y, v.z}}, kind_(Kind::vector3) {}
Value::Value(Vector4 v) : data_{.floats = {v.x, v.y, v.z, v.w}}, kind_(Kind::vector4) {}
Value::Value(Quaternion v) : data_{.floats = {v.x, v.y, v.z, v.w}}, kind_(Kind::quaternion) {}
Value::Value(Color v) : data_{.floats = {v.r, v.g, v.b, v.a}}, kind_(Kind::color) {}
Value::Value(Rect v) : data_{.floats = {v.x, v.y, v.width, v.height}}, kind_(Kind::rect) {}

Value::Value(Object* object) {
    // Null becomes none, so a value of kind `object` always has a pointer, and the other methods
    // use it without a check.
    if (!object) return;
    object->retain();
    data_.object = object;
    kind_ = Kind::object;
}

// The bits are copied first and the reference counted after. Relaxed order is enough, since
// `other` keeps the box alive meanwhile.
Value::Value(const Value& other) : data_(other.data_), kind_(other.kind_) {
    if (kind_ == Kind::object)
        data_.object->retain();
    else if (kind_ == Kind::text || kind_ == Kind::bytes)
        data_.boxed->references.fetch_add(1, std::memory_order_relaxed);
}
// The pointer stays in `other`, but with kind none its destructor leaves it alone.
Value::Value(Value&& other) noexcept : data_(other.data_), kind_(std::exchange(other.kind_, Kind::none)) {}
Value::~Value() {
    if (kind_ == Kind::object)
        data_.object->release();
    else if ((kind_ == Kind::text || kind_ == Kind::bytes) &&
             data_.boxed->references.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete data_.boxed;
}
// The parameter is already a copy or a moved value. After the swap it holds the old content and
// releases it at the end, which also makes self-assignment work.
Value& Value::operator=(Value other) noexcept {
    std::swap(data_, other.data_);
    std::swap(kind_, other.kind_);
    return *this;
}

bool Value::isNone() const { return kind_ == Kind::none || (kind_ == Kind::object && data_.object->isDestroyed()); }

bool Value::flag(bool fallback) const { return kind_ == Kind::flag ? data_.flag : fallback; }

std::int32_t Value::int32(std::int32_t fallback) const {
    if (kind_ == Kind::int32) return static_cast<std::int32_t>(data_.whole);
    if (!isNumber()) return fallback;
    // An int64 is clamped as a whole number, without a detour through double: 5000000000 gives
    // 2147483647.
    return kind_ == Kind::int64 ? static_cast<std::int32_t>(std::clamp<std::int64_t>(data_.whole, INT32_MIN, INT32_MAX))
                                : clamped<std::int32_t>(data_.real);
}
std::int64_t Value::int64(std::int64_t fallback) const {
    if (kind_ == Kind::int32 || kind_ == Kind::int64) return data_.whole;
    return isNumber() ? clamped<std::int64_t>(data_.real) : fallback;
}
double Value::real(double fallback) const {
    // Beyond 2^53 a whole number may be rounded here.
    if (kind_ == Kind::int32 || kind_ == Kind::int64) return static_cast<double>(data_.whole);
    return isNumber() ? data_.real : fallback;
}

const std::string& Value::text() const {
    // Gives the other kinds something to refer to. A reference to a real text lasts only as long
    // as some value still shares its box.
    static const std::string empty;
    return kind_ == Kind::text ? data_.boxed->text : empty;
}
const Bytes& Value::bytes() const {
    static const Bytes empty;
    return kind_ == Kind::bytes ? data_.boxed->bytes : empty;
}

// Vectors answer as shorter and longer ones; what is missing is 0.
Vector2 Value::vector2() const { return Vector2(vector4()); }
Vector3 Value::vector3() const { return Vector3(vector4()); }
Vector4 Value::vector4() const {
    const float* f = data_.floats;
    // Relies on the order of `Kind`, in which everything made of floats stands from `vector2` to
    // `rect`. A new kind placed between them would be read as floats.
    return kind_ >= Kind::vector2 && kind_ <= Kind::rect ? Vector4(f[0], f[1], f[2], f[3]) : Vector4(0);
}
Quaternion Value::quaternion() const {
    const float* f = data_.floats;
    // The floats are stored as x, y, z, w, but the constructor takes w first. Other kinds give the
    // rotation that turns nothing.
    return kind_ == Kind::quaternion || kind_ == Kind::vector4 ? Quaternion(f[3], f[0], f[1], f[2])
                                                               : Quaternion(1, 0, 0, 0);
}
Color Value::color() const {
    const float* f = data_.floats;
    // Three numbers make an opaque colour; the stored fourth is 0 and would make it invisible.
    if (kind_ == Kind::vector3) return {f[0], f[1], f[2], 1};
    return kind_ == Kind::color || kind_ == Kind::vector4 ? Color{f[0], f[1], f[2], f[3]} : Color{};
}
Rect Value::rect() const {
    Vector4 v = vector4();
    return {v.x, v.y, v.z, v.w};
}

Ref<Object> Value::object() const { return kind_ == Kind::object ? Ref<Object>(data_.object) : nullptr; }

std::string Value::toText() const {
    const float* f = data_.floats;
    switch (kind_) {
        case Kind::none: return "";
        case Kind::flag: return data_.flag ? "True" : "False";
        case Kind::int32:
        case Kind::int64: return text::of(data_.whole);
        // Back to float first, so that 0.1f reads "0.1" and not "0.10000000149011612".
        case Kind::single: return text::of(static_cast<float>(data_.real));
        case Kind::real: return text::of(data_.real);
        case Kind::text: return data_.boxed->text;
        case Kind::bytes: return std::to_string(data_.boxed->bytes.size()) + " bytes";
        case Kind::vector2: return joined({f[0], f[1]});
        case Kind::vector3: return joined({f[0], f[1], f[2]});
        case Kind::vector4:
        case Kind::quaternion:
        case Kind::color:
        case Kind::rect: return joined({f[0], f[1], f[2], f[3]});
        case Kind::object: return data_.object->isDestroyed() ? "null" : data_.object->toText();
    }
    return "";
}

bool operator==(const Value& a, const Value& b) {
    if (a.isNumber() && b.isNumber()) {
        // Two whole numbers are compared exactly; as soon as one is a fraction kind, both are
        // compared as doubles. So 1 equals 1.0, but 0.1f doesn't equal 0.1.
        bool whole = a.kind_ <= Value::Kind::int64 && b.kind_ <= Value::Kind::int64;
        return whole ? a.data_.whole == b.data_.whole : a.real() == b.real();
    }
    // Comes before the comparison of kinds, so that a destroyed object equals none and any other
    // destroyed one.
    if (a.isNone() || b.isNone()) return a.isNone() && b.isNone();
    if (a.kind_ != b.kind_) return false;
    switch (a.kind_) {
        case Value::Kind::flag: return a.data_.flag == b.data_.flag;
        case Value::Kind::text: return a.text() == b.text();
        case Value::Kind::bytes: return a.bytes() == b.bytes();
        case Value::Kind::object: return a.data_.object == b.data_.object;
        // The kinds made of floats. Unused places are 0 on both sides and don't disturb the
        // result.
        default: return a.vector4() == b.vector4();
    }
}

// Hides the `at` of `std::vector`, which throws. The shared none lets callers read missing
// arguments like any others.
const Value& Arguments::at(std::size_t index) const {
    static const Value none;
    return index < size() ? (*this)[index] : none;
}

}  // namespace dorvo
