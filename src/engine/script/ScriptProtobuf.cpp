/*
 * Translates between script tables and Protocol Buffers messages whose types become known at run
 * time. `load` builds descriptors into one pool that the script states share, and `newMessage`
 * makes an empty message of a type found there. For `encode`, `fill` walks a table and `put`
 * checks and stores each value, calling `fill` again for nested messages; for `decode`, `tableOf`
 * and `take` call each other likewise. A type must be in the pool before a script names it, and
 * mistakes leave as exceptions.
 */
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>

#include <charconv>
#include <cmath>
#include <lua.hpp>
#include <map>

#include "engine/data/Json.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptState.h"

namespace dorvo {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

/// Everything that scripts have loaded.
struct Schema {
    // Names that aren't found here are looked up among the types compiled into the program.
    google::protobuf::DescriptorPool pool{google::protobuf::DescriptorPool::generated_pool()};
    // Declared after `pool` and so destroyed before it: its prototypes point to the pool's
    // descriptors.
    google::protobuf::DynamicMessageFactory messages{&pool};
    std::map<std::string, std::string> files;  // as they were loaded, by name
};
Schema& schema() {
    static Schema all;
    return all;
}

class Problems : public google::protobuf::DescriptorPool::ErrorCollector {
public:
    void AddError(const std::string& file, const std::string& element, const Message*, ErrorLocation,
                  const std::string& message) override {
        text += (text.empty() ? "" : "; ") + file + ": " + element + ": " + message;
    }
    std::string text;
};

// Goes through the files in their order, so an imported one must come before those that import it,
// unless the pool has it already. When one fails, those before it stay loaded.
void load(std::string descriptorSet) {
    google::protobuf::FileDescriptorSet files;
    if (!files.ParseFromString(descriptorSet)) throw Error("this is no descriptor set");
    for (google::protobuf::FileDescriptorProto& file : *files.mutable_file()) {
        // Comments and line positions say nothing about the messages. Without them, a file in
        // which only those have changed counts as the same.
        file.clear_source_code_info();
        std::string content = file.SerializeAsString();
        if (auto known = schema().files.find(file.name()); known != schema().files.end() && known->second != content)
            throw Error("another " + file.name() + " is loaded already");
        if (schema().pool.FindFileByName(file.name())) continue;  // the same again, or one of the library's own
        Problems problems;
        if (!schema().pool.BuildFileCollectingErrors(file, &problems)) throw Error(problems.text);
        // Kept only once the file is built, so a refused one doesn't stand in the way of its
        // corrected form.
        schema().files[file.name()] = std::move(content);
    }
}

std::unique_ptr<Message> newMessage(const std::string& name) {
    const Descriptor* type = schema().pool.FindMessageTypeByName(name);
    if (!type) throw ArgumentError("there is no message " + name);
    return std::unique_ptr<Message>(schema().messages.GetPrototype(type)->New());
}

// From tables --------------------------------------------------------------------------------------------------------

constexpr int deepest = 100;  // as deep as the other side reads

void fill(Message& message, const ScriptTable& table, int depth);

/// As scripts know it: the keys and values of a map are fields of a message that nobody has written.
std::string nameOf(const FieldDescriptor& field) {
    // If `items` is a map in `game.Bag`, its entries have the type `game.Bag.ItemsEntry`. For the
    // `key` of such an entry, `owner` is `game.Bag`, and the loop finds `game.Bag.items`, the name
    // that the script's table uses.
    const Descriptor* entry = field.containing_type();
    const Descriptor* owner = entry->options().map_entry() ? entry->containing_type() : nullptr;
    for (int i = 0; owner && i < owner->field_count(); ++i)
        if (owner->field(i)->message_type() == entry) return owner->field(i)->full_name();
    return field.full_name();
}

[[noreturn]] void fail(const FieldDescriptor& field, const Value& value) {
    throw ArgumentError(nameOf(field) + " can't be '" + value.toText() + "'");
}

/// The readers of a proto3 message refuse all of it for a text that is no UTF-8.
std::string textFor(const FieldDescriptor& field, const Value& value) {
    if (!value.isText() && !value.isNumber()) fail(field, value);
    std::string text = value.toText();
    // Fields of type `bytes` come here as well, since they share the C++ type, and may hold
    // anything; proto2 texts aren't checked either.
    const bool isChecked = field.type() == FieldDescriptor::TYPE_STRING &&
                           field.file()->syntax() == google::protobuf::FileDescriptor::SYNTAX_PROTO3;
    if (isChecked && !json::canSpell(text))  // as JSON can all UTF-8, and nothing else
        throw ArgumentError(nameOf(field) + " must be UTF-8, and not cut inside a character");
    return text;
}

template <class T>
T whole(const FieldDescriptor& field, const Value& value) {
    // Texts can carry ids that a double would round, such as 9007199254740993. The whole text must
    // be a number in range: "", "12a" and, for an unsigned field, "-1" are refused.
    if (sizeof(T) == 8 && value.isText()) {
        T id = 0;
        const char *digits = value.text().data(), *end = digits + value.text().size();
        if (auto read = std::from_chars(digits, end, id); read.ec != std::errc() || read.ptr != end) fail(field, value);
        return id;
    }
    // What is no number becomes NAN, for which both tests below are false. For four bytes the
    // range is that of the type: 3000000000 fits `std::uint32_t`, but not `std::int32_t`.
    double number = value.real(NAN);
    // Large unsigned numbers arrive as their signed twins.
    bool fits = sizeof(T) == 8 ? std::abs(number) < 18446744073709551616.0
                               : number >= std::numeric_limits<T>::min() && number <= std::numeric_limits<T>::max();
    if (!fits) fail(field, value);
    return static_cast<T>(value.int64());
}

int enumeration(const FieldDescriptor& field, const Value& value) {
    // A number isn't looked up, so one that has no name in the enumeration is accepted, as `take`
    // may have delivered it.
    if (value.isNumber()) return value.int32();
    auto* named = field.enum_type()->FindValueByName(value.text());
    if (!named) fail(field, value);
    return named->number();
}

/// Sets a field, or adds to a repeated one.
void put(Message& message, const FieldDescriptor& field, const Value& value, int depth) {
    const Reflection& to = *message.GetReflection();
    // Takes the setter and the adder for one C++ type and calls the one that fits the field, so
    // the cases below needn't ask whether it is repeated.
    auto store = [&](auto set, auto add, auto&& content) {
        if (field.is_repeated())
            (to.*add)(&message, &field, content);
        else
            (to.*set)(&message, &field, content);
    };
    using R = Reflection;
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
            return store(&R::SetInt32, &R::AddInt32, whole<std::int32_t>(field, value));
        case FieldDescriptor::CPPTYPE_UINT32:
            return store(&R::SetUInt32, &R::AddUInt32, whole<std::uint32_t>(field, value));
        case FieldDescriptor::CPPTYPE_INT64:
            return store(&R::SetInt64, &R::AddInt64, whole<std::int64_t>(field, value));
        case FieldDescriptor::CPPTYPE_UINT64:
            return store(&R::SetUInt64, &R::AddUInt64, whole<std::uint64_t>(field, value));
        case FieldDescriptor::CPPTYPE_ENUM: return store(&R::SetEnumValue, &R::AddEnumValue, enumeration(field, value));
        case FieldDescriptor::CPPTYPE_FLOAT:
        case FieldDescriptor::CPPTYPE_DOUBLE:
            if (!value.isNumber()) fail(field, value);
            if (field.cpp_type() == FieldDescriptor::CPPTYPE_FLOAT)
                return store(&R::SetFloat, &R::AddFloat, value.single());
            return store(&R::SetDouble, &R::AddDouble, value.real());
        case FieldDescriptor::CPPTYPE_BOOL:
            if (value.kind() != Value::Kind::flag) fail(field, value);
            return store(&R::SetBool, &R::AddBool, value.flag());
        case FieldDescriptor::CPPTYPE_STRING:
            if (field.is_repeated())
                to.AddString(&message, &field, textFor(field, value));
            else
                to.SetString(&message, &field, textFor(field, value));
            return;
        case FieldDescriptor::CPPTYPE_MESSAGE: {
            Ref<ScriptTable> table = value.as<ScriptTable>();
            if (!table) fail(field, value);
            // The outermost message has depth 0, so up to 100 more may lie nested in it. Without
            // this, a table that holds itself would recurse until the stack ran out.
            if (depth == deepest) throw ArgumentError(field.full_name() + " holds itself, or is nested too deep");
            auto* inner = field.is_repeated() ? to.AddMessage(&message, &field) : to.MutableMessage(&message, &field);
            fill(*inner, *table, depth + 1);
        }
    }
}

void fill(Message& message, const ScriptTable& table, int depth) {
    for (auto& [key, value] : table.entries()) {
        const FieldDescriptor* field = message.GetDescriptor()->FindFieldByName(key.toText());
        // An unknown name is an error rather than skipped, so a misspelled field shows at once.
        // Number keys fail here too, since no field name begins with a digit.
        if (!field) throw ArgumentError(message.GetDescriptor()->full_name() + " has no field '" + key.toText() + "'");
        if (!field->is_repeated()) {
            put(message, *field, value, depth);
            continue;
        }
        Ref<ScriptTable> values = value.as<ScriptTable>();
        if (!values) fail(*field, value);
        if (field->is_map()) {
            // A map is a repeated field of entry messages: { [7] = "axe" } adds one entry with key
            // 7 and value "axe". `depth` stays the same, as the entry is no table of its own.
            for (auto& [mapKey, mapValue] : values->entries()) {
                Message& entry = *message.GetReflection()->AddMessage(&message, field);
                put(entry, *field->message_type()->map_key(), mapKey, depth);
                put(entry, *field->message_type()->map_value(), mapValue, depth);
            }
        } else {
            // `toList` ends at the first gap, so { 5, nil, 6 } sends 5 alone.
            for (const Value& item : values->toList()->items) put(message, *field, item, depth);
        }
    }
}

Bytes encode(std::string name, Ref<ScriptTable> table) {
    std::unique_ptr<Message> message = newMessage(name);
    if (table) fill(*message, *table, 0);
    // Proto2 fields marked `required` are checked before writing, so the error can name the
    // missing ones. Without a table, the message has nothing set.
    if (!message->IsInitialized()) throw ArgumentError(name + " lacks " + message->InitializationErrorString());
    std::string bytes = message->SerializeAsString();
    return {bytes.begin(), bytes.end()};
}

// To tables ----------------------------------------------------------------------------------------------------------

Value tableOf(const Message& message, const ScriptState& state);

/// A field, or one item of a repeated one.
Value take(const Message& message, const FieldDescriptor& field, const ScriptState& state, int index = -1) {
    const Reflection& from = *message.GetReflection();
    auto load = [&](auto get, auto getItem) -> Value {
        return index < 0 ? (from.*get)(message, &field) : (from.*getItem)(message, &field, index);
    };
    using R = Reflection;
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32: return load(&R::GetInt32, &R::GetRepeatedInt32);
        case FieldDescriptor::CPPTYPE_UINT32: return load(&R::GetUInt32, &R::GetRepeatedUInt32);
        case FieldDescriptor::CPPTYPE_INT64: return load(&R::GetInt64, &R::GetRepeatedInt64);
        case FieldDescriptor::CPPTYPE_UINT64: return load(&R::GetUInt64, &R::GetRepeatedUInt64);
        case FieldDescriptor::CPPTYPE_FLOAT: return load(&R::GetFloat, &R::GetRepeatedFloat);
        case FieldDescriptor::CPPTYPE_DOUBLE: return load(&R::GetDouble, &R::GetRepeatedDouble);
        case FieldDescriptor::CPPTYPE_BOOL: return load(&R::GetBool, &R::GetRepeatedBool);
        case FieldDescriptor::CPPTYPE_STRING: return load(&R::GetString, &R::GetRepeatedString);
        case FieldDescriptor::CPPTYPE_ENUM: {
            // The number passes through a `Value` because `load` answers one. If the enumeration
            // has no name for it, as when the sender's is newer, the script gets the number.
            std::int32_t number = load(&R::GetEnumValue, &R::GetRepeatedEnumValue).int32();
            auto* named = field.enum_type()->FindValueByNumber(number);
            return named ? Value(named->name()) : Value(number);
        }
        case FieldDescriptor::CPPTYPE_MESSAGE:
            return tableOf(
                index < 0 ? from.GetMessage(message, &field) : from.GetRepeatedMessage(message, &field, index), state);
    }
    return {};
}

Value tableOf(const Message& message, const ScriptState& state) {
    const Reflection& from = *message.GetReflection();
    const Descriptor& type = *message.GetDescriptor();
    Ref<ScriptTable> table = ScriptTable::make(state);
    for (int i = 0; i < type.field_count(); ++i) {
        const FieldDescriptor& field = *type.field(i);
        // Repeated fields and maps get a table even when they are empty, so scripts can go through
        // them without asking for nil.
        if (field.is_repeated()) {
            Ref<ScriptTable> values = ScriptTable::make(state);
            for (int item = 0; item < from.FieldSize(message, &field); ++item) {
                if (field.is_map()) {
                    const Message& entry = from.GetRepeatedMessage(message, &field, item);
                    values->set(take(entry, *field.message_type()->map_key(), state),
                                take(entry, *field.message_type()->map_value(), state));
                } else {
                    values->set(item + 1, take(message, field, state, item));
                }
            }
            table->set(field.name(), values);
        } else if (!field.has_presence() || from.HasField(message, &field) || field.has_default_value()) {
            // A proto3 number without `optional` has no presence, so it is set even when it is 0.
            // A field with presence that wasn't sent is left out, unless its declaration gives a
            // default. Message fields can't have one, so unsent ones are left out, which also ends
            // the recursion for a type that contains itself.
            table->set(field.name(), take(message, field, state));
        }
    }
    return table;
}

Value decode(std::string name, std::string bytes) {
    std::unique_ptr<Message> message = newMessage(name);
    // Fails for malformed bytes, and also when a required field is missing.
    if (!message->ParseFromString(bytes)) throw Error("these bytes are no " + name);
    return tableOf(*message, *Ref<ScriptState>(ScriptState::running()));
}

}  // namespace

int openProtobuf(lua_State* script) {
    lua_newtable(script);
    ScriptState::addNative(script, "protobuf", "load", &load);
    ScriptState::addNative(script, "protobuf", "encode", &encode);
    ScriptState::addNative(script, "protobuf", "decode", &decode);
    return 1;
}

}  // namespace dorvo
