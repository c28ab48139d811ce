#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/Object.h"

// The list of the files that are downloaded one by one, outside the packages, in its two forms. `json::fill` reads
// them.
namespace dorvo {
namespace Tolvane {

class ExternalJSONItem : public Object {
public:
    static void describe(ClassOf<ExternalJSONItem>& it);

    std::string Name, Crc, Size, Ver, Path, Type;
    std::vector<std::string> SegCrc;
};

class ExternalJSON : public Object {
public:
    static void describe(ClassOf<ExternalJSON>& it);
    /// The first of that name, or none.
    Ref<ExternalJSONItem> getItem(const std::string& Name) const;

    std::string MaxVersion = "0";
    std::vector<Ref<ExternalJSONItem>> External;
};

}  // namespace Tolvane

class ExternalPatchVO : public Object {
public:
    static void describe(ClassOf<ExternalPatchVO>& it);

    std::string Name, CommonName, Crc, Size, Ver;
};

class ExternalPatchJson : public Object {
public:
    static void describe(ClassOf<ExternalPatchJson>& it);

    std::int32_t MaxVersion = 0;
    std::vector<Ref<ExternalPatchVO>> External;
};

}  // namespace dorvo
