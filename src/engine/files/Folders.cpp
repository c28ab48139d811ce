#include "engine/files/Folders.h"

namespace dorvo {
namespace {

Folders::Places& places() {
    static Folders::Places places;
    return places;
}

}  // namespace

void Folders::set(Places given) {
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

}  // namespace dorvo
