#pragma once
#include <string>
#include <vector>

#include "engine/object/Object.h"

// "Patches.json" as it is written: every number in it is a text.
namespace dorvo::Tolvane {

/// One package. "5.pkg" leads from patch 4 to patch 5, "0_5.pkg" from a fresh install to patch 5.
class PatchesJSONItem : public Object {
public:
    static void describe(ClassOf<PatchesJSONItem>& it);

    std::string Name;
    std::string Size = "0";  // in bytes
    std::string Crc = "0";
};

/// A package that is downloaded in segments.
class PackagesJSONItem : public PatchesJSONItem {
public:
    static void describe(ClassOf<PackagesJSONItem>& it);

    std::vector<std::string> SegCrc;
    std::string ver;
};

class PatchesJSON : public Object {
public:
    static void describe(ClassOf<PatchesJSON>& it);

    std::string MaxVersion = "0";
    std::vector<Ref<PatchesJSONItem>> Patch;
    std::vector<Ref<PackagesJSONItem>> Package;
};

}  // namespace dorvo::Tolvane
