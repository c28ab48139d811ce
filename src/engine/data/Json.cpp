/*
 * Reads JSON into values, writes values as JSON, and fills described objects from what was read.
 * In `parse`, a `Reader` receives the parser's events and builds the lists and dictionaries; a
 * text that fails is mended and read once more if mending changed it. For writing, `writeValue`
 * and `writeObject` call each other and pass the level down. `fill` looks up the values by
 * property name and has `adapt` shape them for the setters, which leads back to `fill` for records
 * inside.
 */
#include "engine/data/Json.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <unordered_map>

#include "engine/data/Base64.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo::json {
namespace {

constexpr int deepest = 256;  // brackets in brackets: more is an attack or an object that holds itself

/// Hears of each piece of a text and puts it in place.
class Reader : public nlohmann::json_sax<nlohmann::ordered_json> {
public:
    Value result;

    bool null() override { return put({}); }
    bool boolean(bool value) override { return put(value); }
    bool number_integer(std::int64_t value) override { return put(value); }
    bool number_unsigned(std::uint64_t value) override {
        // Values have no unsigned kind. 9223372036854775807 stays whole, and one more becomes a
        // fraction, with the precision of a double.
        return value > INT64_MAX ? put(static_cast<double>(value)) : put(static_cast<std::int64_t>(value));
    }
    bool number_float(double value, const std::string&) override { return put(value); }
    bool string(std::string& value) override { return put(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return open(create<Dictionary>()); }
    bool key(std::string& name) override {
        // The name waits in the innermost level until `put` brings its value.
        open_.back().key = std::move(name);
        return true;
    }
    bool end_object() override { return close(); }
    bool start_array(std::size_t) override { return open(create<List>()); }
    bool end_array() override { return close(); }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& error) override {
        std::string_view what = error.what();  // "[json.exception.parse_error.101] parse error at line 1, …"
        what.remove_prefix(what.find("] ") + 2);
        // What it quotes of the text may be a password.
        for (std::string_view quote : {"; last read: ", " parsing '"}) what = what.substr(0, what.find(quote));
        throw FormatError("JSON: " + std::string(what));
    }

private:
    struct Level {
        Ref<Object> holder;
        std::string key;
    };

    // Places a value in the innermost open list or dictionary. With none open, it is the whole
    // result.
    bool put(Value value) {
        if (open_.empty()) {
            result = std::move(value);
            return true;
        }
        Level& level = open_.back();
        if (auto* list = dynamic_cast<List*>(level.holder.behind())) {
            list->items.push_back(std::move(value));
            return true;
        }
        static_cast<Dictionary&>(*level.holder).set(std::move(level.key), std::move(value));  // the last one counts
        return true;
    }
    bool open(const Ref<Object>& holder) {
        if (open_.size() == deepest) throw FormatError("JSON: more than " + std::to_string(deepest) + " levels");
        // The holder is placed in its parent before it becomes the innermost level; the other way
        // round, it would be put into itself. It is filled afterwards through the same reference.
        put(holder);
        open_.push_back({holder, {}});
        return true;
    }
    bool close() {
        open_.pop_back();
        return true;
    }

    // The lists and dictionaries begun and not yet ended, the outermost first.
    std::vector<Level> open_;
};

Value read(std::string_view text) {
    Reader reader;
    // The answer isn't needed, because `parse_error` throws instead of returning false.
    nlohmann::ordered_json::sax_parse(text, &reader);
    return std::move(reader.result);
}

// UTF-16 writes a character above U+FFFF as two such units. One of them alone is no character.
bool isHalf(char32_t point) { return point >= 0xD800 && point < 0xE000; }

/// The unit that a text begins with as "\uXXXX"; 0 when it begins otherwise.
char32_t escapedUnit(std::string_view text) {
    std::uint16_t unit = 0;
    if (text.size() < 6 || !text.starts_with("\\u")) return 0;
    return std::from_chars(text.data() + 2, text.data() + 6, unit, 16).ptr == text.data() + 6 ? unit : 0;
}

std::string withWholeCharacters(std::string_view text) {
    std::string whole;
    for (std::size_t at = 0; at < text.size();) {
        char32_t point = text::next(text, at);
        text::append(whole, isHalf(point) ? 0xFFFD : point);
    }
    return whole;
}

/// A JSON text in which every escaped half of an emoji has its other half.
std::string withWholeEscapes(std::string json) {
    for (std::size_t at = json.find('\\'); at != json.npos; at = json.find('\\', at + 2)) {
        std::string_view rest = std::string_view(json).substr(at);
        char32_t unit = escapedUnit(rest);
        if (!isHalf(unit)) continue;
        if (unit < 0xDC00 && (escapedUnit(rest.substr(6)) & 0xFC00) == 0xDC00)
            at += 6;
        else
            json.replace(at + 2, 4, "FFFD");
    }
    return json;
}

void writeText(std::string& json, std::string_view text) {
    json += '"';
    for (std::size_t at = 0; at < text.size();) {
        char32_t point = text::next(text, at);
        if (point == '"' || point == '\\')
            json += {'\\', static_cast<char>(point)};
        else if (point == '\n')
            json += "\\n";
        else if (point == '\r')
            json += "\\r";
        else if (point == '\t')
            json += "\\t";
        else if (point < 0x20)
            json += {'\\', 'u', '0', '0', point < 0x10 ? '0' : '1', "0123456789abcdef"[point & 15]};
        else
            text::append(json, isHalf(point) ? 0xFFFD : point);  // half an emoji can't stand alone
    }
    json += '"';
}

void writeValue(std::string& json, const Value& value, int level);

/// Recognisable as a fraction when it is read back.
void writeFraction(std::string& json, const Value& value) {
    // JSON has no spelling for infinity or for what is no number.
    if (!std::isfinite(value.real())) {
        json += "null";
        return;
    }
    std::string digits = value.toText();
    json += digits;
    // A 3 gets ".0", or it would come back as a whole number. A text with an exponent is a
    // fraction already.
    if (digits.find_first_of(".e") == digits.npos) json += ".0";
}

void writeFloats(std::string& json, std::initializer_list<float> numbers) {
    char before = '[';
    for (float number : numbers) json += std::exchange(before, ',') + text::of(number);
    json += ']';
}

void writeObject(std::string& json, Object& object, int level) {
    // The outermost object has level 0, so 256 of them fit into each other. A ring would otherwise
    // recurse until the stack is full.
    if (level == deepest)
        throw FormatError("a " + object.classInfo().name + " holds itself, and can't be written as JSON");
    char before = 0;
    // Writes the opening bracket before the first entry and a comma before the others. When
    // `before` is still 0 at the end, nothing was written and both brackets are due.
    auto next = [&](char first) { json += std::exchange(before, ',') ? ',' : first; };
    if (auto* list = dynamic_cast<List*>(&object)) {
        for (const Value& item : list->items) next('['), writeValue(json, item, level + 1);
        json += before ? "]" : "[]";
        return;
    }
    auto entry = [&](const std::string& name, const Value& value) {
        next('{');
        writeText(json, name);
        json += ':';
        writeValue(json, value, level + 1);
    };
    if (auto* dictionary = dynamic_cast<Dictionary*>(&object)) {
        for (auto& [key, value] : dictionary->entries) entry(key.toText(), value);
    } else {
        // Properties without a setter are left out, as `fill` couldn't set them again.
        for (const Property* property : object.classInfo().allProperties())
            if (!property->setter.operations.empty())
                entry(property->name, property->getter.operations.front().call(&object, {}));
    }
    json += before ? "}" : "{}";
}

void writeValue(std::string& json, const Value& value, int level) {
    switch (value.kind()) {
        case Value::Kind::none: json += "null"; break;
        case Value::Kind::flag: json += value.flag() ? "true" : "false"; break;
        case Value::Kind::int32:
        case Value::Kind::int64: json += value.toText(); break;
        case Value::Kind::single:
        case Value::Kind::real: writeFraction(json, value); break;
        case Value::Kind::text: writeText(json, value.text()); break;
        // JSON doesn't tell bytes from text, so they are read back as a Base64 text.
        case Value::Kind::bytes: writeText(json, base64::encode(value.bytes())); break;
        case Value::Kind::vector2: writeFloats(json, {value.vector2().x, value.vector2().y}); break;
        case Value::Kind::vector3: writeFloats(json, {value.vector3().x, value.vector3().y, value.vector3().z}); break;
        // These four kinds share one form, a list of four numbers. The kind is lost in the text,
        // and `adapt` restores it from the parameter.
        case Value::Kind::vector4:
        case Value::Kind::quaternion:
        case Value::Kind::color:
        case Value::Kind::rect: {
            Vector4 v = value.vector4();
            writeFloats(json, {v.x, v.y, v.z, v.w});
            break;
        }
        case Value::Kind::object:
            if (value.isNone())
                json += "null";
            else
                writeObject(json, *value.object(), level);
    }
}

}  // namespace

Value parse(std::string_view text) {
    try {
        return read(text);
    } catch (const FormatError&) {
        std::string mended = withWholeEscapes(withWholeCharacters(text));
        // Nothing was mended, so the first error stands. Reading the same text again would fail
        // likewise.
        if (mended == text) throw;
        return read(mended);
    }
}

Ref<Dictionary> object(std::initializer_list<std::pair<const char*, Value>> fields) {
    Ref<Dictionary> made = create<Dictionary>();
    for (const auto& [name, value] : fields) made->set(name, value);
    return made;
}

bool canSpell(std::string_view text) { return withWholeCharacters(text) == text; }

std::string write(const Value& value) {
    std::string json;
    writeValue(json, value, 0);
    return json;
}

// Decides by what the parameter wants and checks the plain value against it. Messages here don't
// name the place; `fill` puts the property's name before them.
Value adapt(const Parameter& wanted, const Value& plain, const MakeObject& makeObject) {
    auto* list = dynamic_cast<List*>(plain.object().behind());
    auto numbers = [&](std::size_t count) {
        // The count must match exactly: a list of two numbers is refused for a `vector3`.
        if (!list || list->items.size() != count ||
            !std::all_of(list->items.begin(), list->items.end(), [](const Value& one) { return one.isNumber(); }))
            throw FormatError("must be a list of " + std::to_string(count) + " numbers");
        Vector4 vector(0);
        for (std::size_t i = 0; i < count; ++i) vector[static_cast<int>(i)] = list->items[i].single();
        return vector;
    };
    switch (wanted.kind) {
        case ParameterKind::vector2: return Vector2(numbers(2));
        case ParameterKind::vector3: return Vector3(numbers(3));
        case ParameterKind::vector4: return numbers(4);
        case ParameterKind::quaternion: return Value(numbers(4)).quaternion();
        case ParameterKind::color: return Value(numbers(4)).color();
        case ParameterKind::rect: return Value(numbers(4)).rect();
        case ParameterKind::object:
            if (plain.isNone()) return {};
            return makeObject(wanted.classInfo(), plain);
        case ParameterKind::list: {
            if (plain.isNone()) return {};
            if (!list) throw FormatError("must be a list");
            Ref<List> adapted = create<List>();
            // Lists in lists are adapted by the same function. Without a described item type, the
            // items are taken as they are.
            for (const Value& item : list->items)
                adapted->items.push_back(wanted.item ? adapt(*wanted.item, item, makeObject) : item);
            return adapted;
        }
        case ParameterKind::flag:
            if (plain.kind() != Value::Kind::flag) throw FormatError("must be true or false");
            return plain;
        case ParameterKind::number:
            if (!plain.isNumber()) throw FormatError("must be a number");
            return plain;
        case ParameterKind::text:
            // Numbers and null pass as they are and aren't turned into a text here.
            if (!plain.isText() && !plain.isNumber() && !plain.isNone()) throw FormatError("must be a text");
            return plain;
        case ParameterKind::function: throw FormatError("can't stand in a file");
        default: return plain;
    }
}

void fill(Object& object, const Value& values) {
    Ref<Dictionary> given = values.as<Dictionary>();
    if (!given) throw FormatError("a " + object.classInfo().name + " is filled from an object with its names");
    auto makeRecord = [](const ClassInfo& info, const Value& plain) -> Value {
        // A value that is already of the wanted class is used itself, not filled into a new
        // record. This is how a property that wants a `Dictionary` gets the one that was read.
        if (plain.object() && plain.object()->classInfo().isA(info)) return plain;
        if (!info.make) throw FormatError("a " + info.name + " can't be made from JSON");
        // The record starts with what `make` gives it, and keeps that wherever the JSON has no
        // value.
        Ref<Object> record = info.make();
        fill(*record, plain);
        return record;
    };
    // The order is that of the class, not that of the text, so setters run in the same order
    // however the JSON is sorted.
    for (const Property* property : object.classInfo().allProperties()) {
        const Value* value = given->find(property->name);
        if (!value || property->setter.operations.empty()) continue;
        const Operation& setter = property->setter.operations.front();
        const Parameter& wanted = setter.parameters->front();
        bool canBeNone = wanted.kind == ParameterKind::text || wanted.kind == ParameterKind::object ||
                         wanted.kind == ParameterKind::list || wanted.kind == ParameterKind::any || wanted.optional;
        // A null for a number, for example, leaves the number that the object has.
        if (value->isNone() && !canBeNone) continue;
        try {
            setter.call(&object, {adapt(wanted, *value, makeRecord)});
        } catch (const FormatError& error) {
            // Names add up from the outside in, as in "reward: count: must be a number".
            // Properties set before the failure keep their new values.
            throw FormatError(property->name + ": " + error.what());
        }
    }
}

}  // namespace dorvo::json
