/*
 * Reads and writes properties by name through the class information of an object. SetValue
 * converts a value to the kind that the setter wants and hands it to set, which deals with none.
 * PropertyCopyLuaUseData goes to set directly, so entries of a table arrive unconverted.
 */
#include "script/ClassUtils.h"

#include "base/SEncrypt.h"
#include "engine/assets/TextAsset.h"
#include "engine/data/Xml.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptFunction.h"
#include "engine/sound/SoundClip.h"

namespace dorvo {
namespace {

/// Sets a property; none empties it, also where it can't be none.
void set(Object& object, const Property& property, const Value& value) {
    // Callers have checked that there is a setter; front() of an empty list is undefined.
    const Operation& setter = property.setter.operations.front();
    const Parameter& wanted = setter.parameters->front();
    // Where none isn't allowed, a number becomes 0 and a flag false. For other kinds none is
    // passed on as it is.
    bool isEmptied = value.isNone() && !wanted.optional;
    if (isEmptied && wanted.kind == ParameterKind::number)
        setter.call(&object, {0});
    else if (isEmptied && wanted.kind == ParameterKind::flag)
        setter.call(&object, {false});
    else
        setter.call(&object, {value});
}

Value converted(const Value& value, ParameterKind wanted) {
    bool isFlag = value.kind() == Value::Kind::flag;
    if (wanted == ParameterKind::number && isFlag) return value.flag() ? 1 : 0;
    if (wanted == ParameterKind::number && value.isText()) {
        // Whole numbers come first because a double can't hold each of them: "9007199254740993"
        // stays exact here, but would end in 2 as a double. A text that is no number at all falls
        // through unchanged.
        if (auto whole = text::to<std::int64_t>(value.text())) return *whole;
        if (auto fraction = text::to<double>(value.text())) return *fraction;
    }
    if (wanted == ParameterKind::flag && value.isNumber()) return value.real() != 0;
    // Just this word counts, in upper or lower case: "TRUE" is true, while "1" and "yes" are
    // false.
    if (wanted == ParameterKind::flag && value.isText()) return text::toLower(value.text()) == "true";
    if (wanted == ParameterKind::text && isFlag) return value.toText();
    return value;
}

}  // namespace

Value ClassUtils::GetValue(const Object& object, const std::string& name) {
    return object.classInfo().findProperty(name) ? ClassInfo::get(object, name) : Value("");
}

std::string ClassUtils::GetValueReStr(const Object& object, const std::string& name, bool encrypted) {
    Value value = GetValue(object, name);
    if (!encrypted) return value.toText();
    // A value that is no text asset gives the empty text below, not its raw form.
    Ref<TextAsset> asset = value.as<TextAsset>();
    return asset ? SEncrypt::ByteDecrypt(asset->text()) : "";
}

void ClassUtils::SetValue(Object& object, const std::string& name, const Value& value) {
    const Property* property = object.classInfo().findProperty(name);
    // A property without a setter can only be read, so writing it is passed over in silence.
    if (!property || property->setter.operations.empty()) return;
    set(object, *property, converted(value, property->setter.operations.front().parameters->front().kind));
}

std::string ClassUtils::GetStaticVariableValue(const ClassInfo& type, const std::string& name) {
    const Property* property = type.findStatic(name);
    return property ? property->getter.operations.front().call(nullptr, {}).toText() : "";
}

Ref<Object> ClassUtils::PropertyCopyLuaUseData(const ScriptTable& table, const Ref<Object>& object) {
    // Goes from the object's own class up through its bases, so that inherited members are filled
    // too. The object must not be null.
    for (const ClassInfo* info = &object->classInfo(); info; info = info->base)
        for (const Property& property : info->properties)
            if (property.member && !property.setter.operations.empty())
                set(*object, property, table.get(property.name));
    return object;
}

std::string ClassUtils::ObjectToXml(Object& object) {
    // Both outcomes are plain text, so a caller can tell an error from XML by the content alone.
    try {
        return xml::write(object);
    } catch (const std::exception& error) {
        return error.what();
    }
}

const ClassInfo& ClassUtils::getEngObjType(std::int32_t type) {
    switch (type) {
        case 1: return classOf<SceneObject>();
        case 2: return classOf<Texture2D>();
        case 3: return classOf<Material>();
        case 4: return classOf<SoundClip>();
        case 5: return classOf<TextAsset>();
        default: return classOf<Object>();
    }
}

}  // namespace dorvo
