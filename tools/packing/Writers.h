#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Value.h"

/// Writes what an update consists of. What the program couldn't read back is refused with an `ArgumentError`.
namespace dorvo::packing {

struct NamedFile {
    std::string name;  // a path with "/"
    std::string content;
};
using NamedFiles = std::vector<NamedFile>;

/// The files in and below a folder, by their paths in it; of hidden ones, none. With an ending, only those that have
/// it.
NamedFiles readFolder(const std::string& folder, std::string_view ending = "");

/// "lua.zip". Names are those of the modules' files, such as "ui/Login.lua".
Bytes scriptArchive(const NamedFiles& scripts, const std::string& password);

struct PackageForm {
    bool isSubPkg = false;  // its index isn't compressed
    Bytes scriptArchive;    // at its head, for an expansion package that carries the scripts
};
/// A ".pkg". Its paths begin with "/". Those of scripts keep their case, as `require` asks for it; all others are
/// looked up in lower case, and written so.
Bytes package(const NamedFiles& files, const PackageForm& form = {});

struct ListedPackage {
    static ListedPackage of(const std::string& name, std::string_view content);

    std::string name;  // "5.pkg" or "0_5.pkg"
    std::int64_t size = 0;
    std::uint32_t crc = 0;
};
/// "Patches.json". Its highest patch is that of the names.
std::string patchList(const std::vector<ListedPackage>& packages);

}  // namespace dorvo::packing
