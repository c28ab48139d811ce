#include "ResourcePackages.h"

#include <algorithm>
#include <map>
#include <set>

#include "base/StringUtils.h"
#include "engine/assets/AssetKinds.h"
#include "engine/assets/AssetPackage.h"
#include "engine/data/Json.h"
#include "engine/object/Text.h"
#include "engine/script/EngineClasses.h"
#include "script/FrameworkClasses.h"
#include "ui/atlases/UIAtlas.h"

namespace dorvo::packing {
namespace {

struct Resource {
    const std::string* content;
    std::vector<std::string> named;    // the assets that it refers to
    std::vector<std::string> sprites;  // those that widgets ask it for, by their names in it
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
    return endsIn(name, {".glb", ".gltf"}) ? 1 : name.ends_with(".jpeg") ? 3 : endsIn(name, {".data", ".mat"}) ? 4 : 2;
}

/// Of the objects that a field takes, alone or in a list; none when it takes texts or numbers.
const ClassInfo* classTakenBy(const Property& field) {
    const Parameter* value = &field.setter.operations.front().parameters->front();
    while (value->item) value = value->item;
    return value->classInfo ? &value->classInfo() : nullptr;
}

/// Whether a text in a field for such objects leads to one in the same file.
bool isPath(const std::string& text, const ClassInfo* taken) {
    return taken && (taken->isA(classOf<Component>()) || taken == &classOf<SceneObject>()) &&
           !text.ends_with(".template");
}

/// Adds the texts that may name an asset, from a value that stands for such objects where their class is known. Other
/// texts only read like a name: a label's, or what an object is called.
void addNames(const Value& value, const ClassInfo* info, std::vector<std::string>& names) {
    if (value.isText() && !isPath(value.text(), info)) names.push_back(text::toLower(value.text()));
    if (const Ref<List> list = value.as<List>())
        for (const Value& item : list->items) addNames(item, info, names);
    const Ref<Dictionary> object = value.as<Dictionary>();
    if (!object) return;
    for (auto& [key, item] : object->entries) {
        const std::string& word = key.text();
        const Property* field = info ? info->findProperty(word) : nullptr;
        if (field && field->saved) {
            if (const ClassInfo* taken = classTakenBy(*field)) addNames(item, taken, names);
        } else if (word != "name" && word != "tag" && word != "class") {
            addNames(item, ClassRegistry::find(word == "fields" ? object->get("class").text() : word), names);
        }
    }
}

/// With all texts that may name an asset. Fails for one that no phone could load.
Resource read(const std::string& name, const std::string& content) {
    Resource resource{&content};
    try {
        for (const AssetKind& kind : assetKinds())
            if (kind.named && name.ends_with(kind.extension))
                resource.named = kind.named({name, {content.begin(), content.end()}});
        if (!endsIn(name, {".template", ".data", ".mat", ".target"})) return resource;
        // Those are meant for loading ahead, and pass over bare words and what is escaped.
        const Value description = json::parse(content);
        addNames(description, nullptr, resource.named);
        if (const Ref<Dictionary> root = description.as<Dictionary>())
            addNames(root->get("UIAtlas"), &classOf<UIAtlas>(), resource.sprites);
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
    registerEngineClasses();
    registerFrameworkClasses();
    ByName all;
    Families families;
    for (const NamedFile& file : resources) {
        const std::string name = text::toLower(file.name);
        if (staysInApp(name) || !isAsset(name)) continue;  // such as a drawing beside what was exported from it
        requireOneDot(name);
        if (!all.emplace(name, read(name, file.content)).second) throw ArgumentError("two resources are named " + name);
        const std::size_t last = name.find_last_of("./");
        families[last != name.npos && name[last] == '.' ? name.substr(0, last) : name].push_back(name);
    }
    std::set<std::string> sprites;
    for (auto& [name, resource] : all) {
        resource.named = filesNamed(resource.named, all, families);
        const std::vector<std::string> own = filesNamed(resource.sprites, all, families);
        sprites.insert(own.begin(), own.end());
    }
    NamedFiles packages;
    for (auto& [family, names] : families) {
        // The atlas brings it; a package of its own would hold the whole sheet once more.
        if (names.size() == 1 && names.front().ends_with(".data") && sprites.contains(names.front())) continue;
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
