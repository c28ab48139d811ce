/*
 * Keeps the host's folders in one static record and turns addresses into plain paths. fileToLoad
 * builds on plainPath and Files::systemPath, then refuses what climbs out of the packaged or the
 * persistent folder and what exists but is no regular file. The getters hand out references into
 * the record and there is no lock, so `set` has to be done before other threads ask.
 */
#include "engine/files/Folders.h"

#include <filesystem>

#include "engine/files/Files.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

Folders::Places& places() {
    static Folders::Places places;
    return places;
}

/// Looks only at what stands behind the folder, which may itself be given with "..".
bool leadsOutOf(const std::string& folder, const std::string& path) {
    const std::size_t at = folder.empty() ? path.npos : path.find(folder);
    if (at == path.npos) return false;
    const std::vector<std::string> parts = text::split(path.substr(at + folder.size()), "/");
    int depth = 0;
    // The first part is what stands before the first slash, so counting begins at 1. With the
    // folder "/app", "/app/a/../../x" runs through 1, 0 and -1 and leads out; "/app/a/../x" runs
    // through 1, 0 and 1 and stays.
    for (std::size_t i = 1; i < parts.size(); ++i) {
        if (parts[i].empty() || parts[i] == ".") continue;
        depth += parts[i] == ".." ? -1 : 1;
        // Tested at each step, because a later name would lift the depth again: "/../x" ends at 0.
        if (depth < 0) return true;
    }
    return false;
}

}  // namespace

void Folders::set(Places given) {
    // A lone "/" keeps its slash, as the root would become an empty path otherwise.
    for (std::string* place : {&given.data, &given.persistentData, &given.packagedAssets, &given.settings})
        while (place->size() > 1 && place->ends_with('/')) place->pop_back();
    places() = std::move(given);
}

const std::string& Folders::data() { return places().data; }
const std::string& Folders::persistentData() { return places().persistentData; }
const std::string& Folders::packagedAssets() { return places().packagedAssets; }
const std::string& Folders::settings() { return places().settings; }

std::string Folders::plainPath(std::string_view address) {
    if (address.starts_with("jar:")) address.remove_prefix(4);
    if (address.starts_with("file://")) address.remove_prefix(7);
    for (std::string_view inside : {"!/assets/", "!assets/"})
        if (std::size_t at = address.find(inside); at != address.npos)
            return packagedAssets() + "/" + std::string(address.substr(at + inside.size()));
    return std::string(address);
}

std::string Folders::fileToLoad(std::string_view address) {
    const std::string path = Files::systemPath(plainPath(address));
    if (leadsOutOf(packagedAssets(), path) || leadsOutOf(persistentData(), path))
        throw FileError(path, std::make_error_code(std::errc::operation_not_permitted));
    std::error_code unknown;  // reading will tell
    const std::filesystem::file_status found = std::filesystem::status(path, unknown);
    if (std::filesystem::exists(found) && !std::filesystem::is_regular_file(found))
        throw FileError(path, std::make_error_code(std::errc::invalid_argument));
    return path;
}

}  // namespace dorvo
