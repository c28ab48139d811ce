#include "ResourcePackages.h"

#include <algorithm>
#include <map>

#include "base/StringUtils.h"
#include "engine/assets/AssetPackage.h"
#include "engine/object/Text.h"

namespace dorvo::packing {
namespace {

using ByName = std::map<std::string, const std::string*>;  // contents, by their names in lower case

/// These are read before any package is, and the pack configuration holds the keys.
bool staysInApp(const std::string& name) {
    return name.starts_with("config/") || name == "packconfig.data" || name == "lang.data" || name == "appconfig.data";
}

bool canRefer(const std::string& name) {
    return name.ends_with(".template") || name.ends_with(".data") || name.ends_with(".mat");
}

/// Of the files of one name, the lowest is the main asset.
int rank(const std::string& name) { return name.ends_with(".template") ? 0 : canRefer(name) ? 2 : 1; }

/// Adds what the files refer to, and what that refers to.
void addReferred(std::vector<std::string>& names, const ByName& all) {
    for (std::size_t i = 0; i < names.size(); ++i) {
        if (!canRefer(names[i])) continue;
        for (const std::string& quoted : text::split(*all.at(names[i]), "\"")) {
            const std::string name = text::toLower(quoted);
            if (all.contains(name) && std::ranges::count(names, name) == 0) names.push_back(name);
        }
    }
}

}  // namespace

NamedFiles resourcePackages(const NamedFiles& resources) {
    ByName all;
    std::map<std::string, std::vector<std::string>> families;
    for (const NamedFile& file : resources) {
        const std::string name = text::toLower(file.name);
        if (staysInApp(name)) continue;
        if (!all.emplace(name, &file.content).second) throw ArgumentError("two resources are named " + name);
        const std::size_t last = name.find_last_of("./");
        families[last != name.npos && name[last] == '.' ? name.substr(0, last) : name].push_back(name);
    }
    NamedFiles packages;
    for (auto& [family, names] : families) {
        std::ranges::stable_sort(names, {}, rank);
        addReferred(names, all);
        std::vector<std::pair<std::string, std::string>> files;
        for (const std::string& name : names) files.emplace_back(name, *all.at(name));
        packages.push_back({"res/ui/" + family + "." + StringUtils::bundleExtension,
                            std::string(view(AssetPackage::pack(files, true)))});
    }
    return packages;
}

}  // namespace dorvo::packing
