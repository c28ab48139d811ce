#pragma once
#include <cstdint>
#include <string>

#include "engine/object/Value.h"

namespace dorvo {

class ClassInfo;
class ScriptTable;

/// Reads and writes what objects have by name, for data that crosses between scripts, assets and framework objects. A
/// name that the class doesn't have reads as the empty text, and writing it does nothing.
class ClassUtils {
public:
    static Value GetValue(const Object& object, const std::string& property);
    /// As text, empty for none. `encrypted` says that the value is a text asset with scrambled text.
    static std::string GetValueReStr(const Object& object, const std::string& property, bool encrypted);
    /// Texts, numbers and flags are turned into each other where the property is of another kind.
    static void SetValue(Object& object, const std::string& property, const Value& value);
    static std::string GetStaticVariableValue(const ClassInfo& type, const std::string& property);

    /// Takes every data member from the table's entry of the same name, and empties those that have none.
    static Ref<Object> PropertyCopyLuaUseData(const ScriptTable& table, const Ref<Object>& object);
    /// The error's text when it can't be written.
    static std::string ObjectToXml(Object& object);

    /// What a load request asks for: 1 scene object, 2 texture, 3 material, 4 sound clip, 5 text; any object otherwise.
    static const ClassInfo& getEngObjType(std::int32_t type);
};

}  // namespace dorvo
