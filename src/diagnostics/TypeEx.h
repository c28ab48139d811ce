#pragma once
#include <string>
#include <vector>

#include "engine/object/ClassInfo.h"

namespace dorvo {

/// Types as the heap report names them, and what it reads of them.
class TypeEx {
public:
    TypeEx() = delete;

    /// What a field is declared as: "List(Transform)".
    static std::string GetFormattedName(const Parameter& type);
    /// What a value is; "-null-" for none.
    static std::string GetFormattedName(const Value& value);

    /// The data members of a class and what its copies carry, those of the bases first. Other properties aren't
    /// among them: reading one may make or change something.
    static std::vector<const Property*> EnumerateAllFields(const ClassInfo& type);
    /// It has constants and nothing else.
    static bool isEnumeration(const ClassInfo& type);
};

}  // namespace dorvo
