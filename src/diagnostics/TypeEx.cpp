#include "diagnostics/TypeEx.h"

namespace dorvo {

std::string TypeEx::GetFormattedName(const Parameter& type) {
    if (type.classInfo) return type.classInfo().name;
    if (type.item) return "List(" + GetFormattedName(*type.item) + ")";
    constexpr const char* names[] = {"Value",      "Boolean", "Number", "String", "Vector2",  "Vector3", "Vector4",
                                     "Quaternion", "Color",   "Rect",   "Object", "Callback", "List",    "List"};
    static_assert(std::size(names) == std::size_t(ParameterKind::rest) + 1);
    return names[std::size_t(type.kind)];
}

std::string TypeEx::GetFormattedName(const Value& value) {
    if (Object* object = value.object().behind()) return object->classInfo().name;
    constexpr const char* names[] = {"-null-",  "Boolean",    "Int32", "Int64",   "Single",
                                     "Double",  "String",     "Bytes", "Vector2", "Vector3",
                                     "Vector4", "Quaternion", "Color", "Rect",    "-null-"};
    static_assert(std::size(names) == std::size_t(Value::Kind::object) + 1);
    return names[std::size_t(value.kind())];
}

std::vector<const Property*> TypeEx::EnumerateAllFields(const ClassInfo& type) {
    std::vector<const Property*> fields = type.allProperties();
    std::erase_if(fields, [](const Property* one) { return !one->member && !one->saved; });
    return fields;
}

bool TypeEx::isEnumeration(const ClassInfo& type) {
    return !type.constants.empty() && type.statics.empty() && type.properties.empty() && type.operations.empty();
}

}  // namespace dorvo
