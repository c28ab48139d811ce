#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Collections.h"
#include "update/PatchesJSON.h"

namespace pugi {
class xml_document;
}

namespace dorvo {

/// The packages that the server has for one app version, by key: "5" for "5.pkg", "0_5" for "0_5.pkg".
class PatchesVO : public Object {
public:
    static void describe(ClassOf<PatchesVO>& it);
    PatchesVO();
    ~PatchesVO() override;

    /// Reads "Patches.json" in the place of what was there. False, with a warning, when it is none or names a package
    /// twice; what was read until then stays.
    bool parser(const std::string& x);
    /// A package's name up to its first dot.
    static std::string keyOf(const std::string& name) { return name.substr(0, name.find('.')); }

    /// Empty for a package that isn't listed.
    std::string getCRC(const std::string& nm) const;
    /// In bytes; 0 for a package that isn't listed. Fails when the list's size is no number.
    std::uint32_t getSize(const std::string& nm) const;
    /// The checksums by key, in a map of the caller's own.
    Ref<Dictionary> getCRC_map() const;

    // What this list doesn't know.
    std::optional<std::vector<std::uint32_t>> getCRCs(const std::string& nm) const { return std::nullopt; }
    std::int64_t getByteSize(const std::string& nm) const { return 0; }
    bool checkCRC(const Value& file) const { return true; }

    /// Forgets a key, and in `json` the items whose whole name it is.
    void delNode(const std::string& n);
    // The list's older form, in XML: one node a package, and then the file.
    void createNode(const std::string& nm, std::int32_t sz, const std::string& cr);
    void createXML(const std::string& pt);

    std::int32_t MaxVersion = 0;   // the highest patch; 0: there are none
    bool namesMaxVersion = false;  // the text said so itself, as a server's error text doesn't
    Ref<Dictionary> dict;          // `PatchesJSONItem`s by key
    Ref<Tolvane::PatchesJSON> json;

private:
    void read(const std::string& text);
    Ref<Tolvane::PatchesJSONItem> item(const std::string& key) const;

    std::unique_ptr<pugi::xml_document> xmlDoc;
};

}  // namespace dorvo
