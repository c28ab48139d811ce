#include "base/JsonSerializer.h"

#include "engine/data/Json.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

std::string write(const Object& record);

std::string write(const Value& value);

/// In a list every kind has its place: leaving one out would shift the others.
std::string write(const List& list) {
    std::string items;
    for (const Value& item : list.items) {
        std::string text = write(item);
        items += (items.empty() ? "" : ",") + (text.empty() ? json::write(item) : text);
    }
    return "[" + items + "]";
}

/// Empty for what has no place among the properties.
std::string write(const Value& value) {
    switch (value.kind()) {
        case Value::Kind::flag:
        case Value::Kind::int32:
        case Value::Kind::real: return text::toLower(value.toText());
        case Value::Kind::text: return json::write(value);
        case Value::Kind::object: break;
        default: return {};
    }
    Ref<List> list = value.as<List>();
    return list ? write(*list) : write(*value.object());
}

std::string write(const Object& record) {
    std::string entries;
    for (const Property* property : record.classInfo().allProperties()) {
        if (property->name == "isDestroyed") continue;  // every object has it: it is no part of a record
        Value value = ClassInfo::get(record, property->name);
        std::string text = write(value);
        if (value.isNone() && !property->setter.operations.empty()) {
            ParameterKind kind = property->setter.operations.front().parameters->front().kind;
            text = kind == ParameterKind::text ? "\"\"" : "{}";
        }
        if (!text.empty()) entries += (entries.empty() ? "" : ",") + json::write(property->name) + ":" + text;
    }
    return "{" + entries + "}";
}

}  // namespace

std::string JsonSerializer::Serialize(const Ref<Object>& record) { return record ? write(*record) : "{}"; }

Ref<Object> JsonSerializer::Deserialize(const std::string&) { throw Error("Not implemented :("); }

}  // namespace dorvo
