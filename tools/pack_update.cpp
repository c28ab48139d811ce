/*
 * Writes a single file of an update, of the kind that the first argument names. Each kind reads a
 * folder, builds the whole content in memory and only then writes it, so a folder that can't be
 * read leaves an existing target as it was. Exit code 2 means a wrong command line or an unknown
 * kind, 1 a failure.
 */
#include <cstdio>
#include <iostream>
#include <string>

#include "engine/files/Files.h"
#include "packing/Writers.h"

using namespace dorvo;

namespace {

constexpr const char* help =
    "pack_update KIND FILE FOLDER\n"
    "  Writes one file of an update; make_content writes all that a server needs. The kinds:\n"
    "  package     a \".pkg\" of the files in and below FOLDER\n"
    "  subpackage  the same with an index that isn't compressed\n"
    "  expansion   the same with FOLDER/lua.zip at its head\n"
    "  scripts     a \"lua.zip\" of the scripts in and below FOLDER; the password is read from standard input\n"
    "  list        a \"Patches.json\" of the packages in FOLDER\n";

Bytes expansionOf(const std::string& folder) {
    packing::NamedFiles files = packing::readFolder(folder);
    // The archive is handed over separately below, so it must not be among the ordinary files too.
    std::erase_if(files, [](const packing::NamedFile& file) { return file.name == "lua.zip"; });
    return packing::package(files, {.scriptArchive = Files::read(folder + "/lua.zip")});
}

Bytes archiveOf(const std::string& folder) {
    std::string password;  // not an argument, which every user of the machine could read
    // Takes the first line without its line break; if the input is empty, so is the password.
    std::getline(std::cin, password);
    return packing::scriptArchive(packing::readFolder(folder, ".lua"), password);
}

// Each package is read whole, since its entry in the list is made from its content. Files with
// other extensions are passed over.
std::string listOf(const std::string& folder) {
    std::vector<packing::ListedPackage> packages;
    for (const Ref<FileEntry>& file : Files::list(folder))
        if (file->extension() == ".pkg")
            packages.push_back(packing::ListedPackage::of(file->name(), view(Files::read(file->path))));
    return packing::patchList(packages);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) return std::fputs(help, stderr), 2;
    const std::string kind = arguments[1], file = arguments[2], folder = arguments[3];
    try {
        // These two kinds differ in one flag only.
        if (kind == "package" || kind == "subpackage")
            Files::write(file, packing::package(packing::readFolder(folder), {.isSubPkg = kind == "subpackage"}));
        else if (kind == "expansion")
            Files::write(file, expansionOf(folder));
        else if (kind == "scripts")
            Files::write(file, archiveOf(folder));
        else if (kind == "list")
            Files::write(file, listOf(folder));
        else
            return std::fputs(help, stderr), 2;
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "pack_update: %s\n", error.what());
        return 1;
    }
}
