/*
 * Collects the files below a folder, names each by its path within that folder with a prefix
 * before it, and writes them as one asset package. The main asset, if one is asked for, goes to
 * the front of the list.
 */
#include <cstdio>
#include <string>

#include "engine/assets/AssetPackage.h"
#include "engine/files/Files.h"
#include "engine/object/Text.h"

using namespace dorvo;

constexpr const char* help =
    "pack_assets PACKAGE FOLDER [PREFIX] [MAIN]\n"
    "  Writes the files in FOLDER, and in the folders below it, as one asset package.\n"
    "  PREFIX stands before each name, as in \"assets/gui/resources/\".\n"
    "  MAIN is the file that becomes the main asset.\n";

int main(int count, char** arguments) {
    if (count < 3 || count > 5) return std::fputs(help, stderr), 2;
    std::string package = arguments[1], folder = arguments[2];
    // Lower case, as are the names it is compared with, so that case doesn't matter.
    std::string prefix = count > 3 ? arguments[3] : "", main = text::toLower(count > 4 ? arguments[4] : "");
    while (folder.size() > 1 && folder.ends_with('/')) folder.pop_back();
    try {
        std::vector<std::pair<std::string, std::string>> files;
        bool hasMain = false;
        for (const Ref<FileEntry>& file : Files::list(folder, true)) {
            if (file->isFolder) continue;
            Bytes content = Files::read(file->path);
            // Counts on the folder having lost its trailing "/": from "gui/a.png" in "gui", 4
            // characters are cut and "a.png" is left.
            std::string name = file->path.substr(folder.size() + 1);
            // Compared without the prefix. An empty MAIN matches no file.
            bool isMain = text::toLower(name) == main;
            hasMain |= isMain;
            files.emplace(isMain ? files.begin() : files.end(), prefix + name,
                          std::string(content.begin(), content.end()));
        }
        if (!main.empty() && !hasMain) throw ArgumentError("there is no " + main + " in " + folder);
        Files::write(package, AssetPackage::pack(files, hasMain));
        std::printf("%s: %zu assets\n", package.c_str(), files.size());
        return 0;
    } catch (const Error& error) {
        std::fprintf(stderr, "pack_assets: %s\n", error.what());
        return 1;
    }
}
