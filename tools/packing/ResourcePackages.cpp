#include "ResourcePackages.h"

#include <algorithm>
#include <map>

#include "base/StringUtils.h"
#include "engine/assets/AssetKinds.h"
#include "engine/assets/AssetPackage.h"
#include "engine/data/Json.h"
#include "engine/object/Text.h"

namespace dorvo::packing {
namespace {

struct Resource {
    const std::string* content;
    std::vector<std::string> named;  // the assets that it refers to
};
using ByName = std::map<std::string, Resource>;                    // in lower case
using Families = std::map<std::string, std::vector<std::string>>;  // all files of one name, by it: without an ending

/// These are read before any package is, and the pack configuration holds the keys.
bool staysInApp(const std::string& name) {
    return name.starts_with("config/") || name == "packconfig.data" || name == "lang.data" || name == "appconfig.data";
}

bool endsIn(const std::string& name, std::initializer_list<std::string_view> endings) {
    return std::ranges::any_of(endings, [&](std::string_view ending) { return name.ends_with(ending); });
}

/// Of the files of one name, the lowest is the main asset.
int rank(const std::string& name) {
    if (name.ends_with(".template")) return 0;
    return endsIn(name, {".glb", ".gltf"}) ? 1 : endsIn(name, {".data", ".mat"}) ? 3 : 2;
}

void addTexts(const Value& value, std::vector<std::string>& texts) {
    if (value.isText()) texts.push_back(text::toLower(value.text()));
    if (const Ref<List> list = value.as<List>())
        for (const Value& item : list->items) addTexts(item, texts);
    if (const Ref<Dictionary> object = value.as<Dictionary>())
        for (auto& [key, item] : object->entries)
            if (key.text() != "name") addTexts(item, texts);  // an object's own refers to nothing
}

/// With all texts that may name an asset. Fails for one that no phone could load.
Resource read(const std::string& name, const std::string& content) {
    Resource resource{&content};
    try {
        for (const AssetKind& kind : assetKinds())
            if (kind.named && name.ends_with(kind.extension))
                resource.named = kind.named({name, {content.begin(), content.end()}});
        // That is meant for loading ahead, and passes over bare words and what is escaped.
        if (endsIn(name, {".template", ".data", ".mat", ".target"})) addTexts(json::parse(content), resource.named);
        return resource;
    } catch (const FormatError& error) {
        throw FormatError(name + ": " + error.what());
    }
}

/// The files that the texts may mean: one, or without its ending any of that name, since the class isn't known here.
std::vector<std::string> filesNamed(const std::vector<std::string>& texts, const ByName& all,
                                    const Families& families) {
    std::vector<std::string> files;
    for (const std::string& text : texts) {
        if (all.contains(text)) files.push_back(text);
        if (const auto family = families.find(text); family != families.end())
            files.insert(files.end(), family->second.begin(), family->second.end());
    }
    return files;
}

/// Adds what the files refer to, and what that refers to.
void addReferred(std::vector<std::string>& names, const ByName& all) {
    for (std::size_t i = 0; i < names.size(); ++i)
        for (const std::string& name : all.at(names[i]).named)
            if (std::ranges::count(names, name) == 0) names.push_back(name);
}

}  // namespace

NamedFiles resourcePackages(const NamedFiles& resources) {
    ByName all;
    Families families;
    for (const NamedFile& file : resources) {
        const std::string name = text::toLower(file.name);
        if (staysInApp(name)) continue;
        requireOneDot(name);
        if (!all.emplace(name, read(name, file.content)).second) throw ArgumentError("two resources are named " + name);
        const std::size_t last = name.find_last_of("./");
        families[last != name.npos && name[last] == '.' ? name.substr(0, last) : name].push_back(name);
    }
    for (auto& [name, resource] : all) resource.named = filesNamed(resource.named, all, families);
    NamedFiles packages;
    for (auto& [family, names] : families) {
        std::ranges::stable_sort(names, {}, rank);
        addReferred(names, all);
        std::vector<std::pair<std::string, std::string>> files;
        for (const std::string& name : names) files.emplace_back(name, *all.at(name).content);
        packages.push_back({"res/ui/" + family + "." + StringUtils::bundleExtension,
                            std::string(view(AssetPackage::pack(files, true)))});
    }
    return packages;
}

void requireOneDot(const std::string& name) {
    if (std::ranges::count(name.substr(name.rfind('/') + 1), '.') > 1)
        throw ArgumentError(name + ": a resource's name has one dot, that of its ending");
}

}  // namespace dorvo::packing
