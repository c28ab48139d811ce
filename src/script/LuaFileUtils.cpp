/*
 * Finds the text of a script by its name. `ReadFile` takes it from registered packages when
 * `beZip` is set, from the script cache in release builds, and otherwise from the file that
 * `FindFile` gets through the search patterns. These patterns are there only after `AddSearchPath`
 * has been called. One shared object holds patterns and packages until `Dispose` lets go of them.
 */
#include "script/LuaFileUtils.h"

#include "base/ToolUtils.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/TextAsset.h"
#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "script/DorvoLuaInit.h"
#include "script/LuaConst.h"

namespace dorvo {
namespace {

// Fills in the first question mark: "/a/?.lua" with "ui/Main" gives "/a/ui/Main.lua". A pattern
// without one comes back unchanged.
std::string fill(const std::string& pattern, const std::string& name) {
    std::size_t at = pattern.find('?');
    return at == pattern.npos ? pattern : pattern.substr(0, at) + name + pattern.substr(at + 1);
}

}  // namespace

// Constant initialisation makes the empty reference valid before any dynamic initialiser runs, so
// `Instance()` can't be overwritten by it later.
constinit Ref<LuaFileUtils> LuaFileUtils::instance;

const Ref<LuaFileUtils>& LuaFileUtils::Instance() {
    if (!instance) {
        instance = create<LuaFileUtils>();
        atEnd([] { instance = nullptr; });
    }
    return instance;
}

std::optional<Bytes> LuaFileUtils::ReadFile(const std::string& name) {
    if (beZip) return ReadZipFile(name);
    if (ToolUtils::isRelease()) {
        const Bytes* cached = DorvoLuaInit::FindBytes(name);
        return cached ? std::optional(*cached) : std::nullopt;
    }
    std::optional<std::string> path = FindFile(name);
    // `FindFile` hands an empty name back as an empty path, which must not be read as a file.
    return path && !path->empty() ? std::optional(Files::read(*path)) : std::nullopt;
}

Ref<ScriptFunction> LuaFileUtils::FindLoadedFile(const std::string& name) {
    return ToolUtils::isRelease() ? DorvoLuaInit::FindLoadedFile(name) : nullptr;
}

bool LuaFileUtils::AddSearchPath(const std::string&, bool) {
    if (!ToolUtils::isPC()) return false;
    // The patterns go in once, loose scripts before the runtime's own, and that is the search
    // order. Later calls answer true without adding, so a removed pattern doesn't come back.
    if (!std::exchange(inited2_, true))
        for (const std::string& folder : {LuaConst::luaDir(), LuaConst::zorbexDir()})
            searchPaths_.push_back(folder + "/?.lua");
    return true;
}

bool LuaFileUtils::RemoveSearchPath(const std::string& pattern) { return std::erase(searchPaths_, pattern) > 0; }

std::optional<std::string> LuaFileUtils::FindFile(std::string name) {
    if (name.empty()) return name;
    bool complete = name.ends_with(".lua");
    // An absolute name only gets its ending. Whether the file exists isn't checked on this way,
    // unlike for the patterns below.
    if (name.starts_with('/')) return complete ? name : name + ".lua";
    // The patterns bring the ending themselves: "ui/Main.lua" must go in as "ui/Main".
    if (complete) name.resize(name.size() - 4);
    for (const std::string& pattern : searchPaths_)
        if (std::string path = fill(pattern, name); Files::isFile(path)) return path;
    return std::nullopt;
}

std::string LuaFileUtils::FindFileError(const std::string& name) {
    std::string places;
    for (const std::string& pattern : searchPaths_) places += "\n\tno file '" + fill(pattern, name) + "'";
    return places;
}

const std::string& LuaFileUtils::GetOSDir() { return LuaConst::osDir; }

void LuaFileUtils::AddSearchBundle(const std::string& name, const Ref<AssetPackage>& bundle) {
    if (ToolUtils::isPC()) zipMap_[name] = bundle;
}

/// The package of the module's folder has its text.
std::optional<Bytes> LuaFileUtils::ReadZipFile(const std::string& name) {
    std::size_t slash = name.rfind('/');
    // "ui/Main" looks for "Main.lua.bytes" in the package registered as "ui"; a name without a
    // slash uses the one registered under the empty name.
    auto bundle = zipMap_.find(slash == name.npos ? "" : name.substr(0, slash));
    if (bundle == zipMap_.end()) return std::nullopt;
    std::string file = name.substr(slash == name.npos ? 0 : slash + 1) + ".lua.bytes";
    Ref<TextAsset> text = bundle->second->load<TextAsset>(file);
    return text ? std::optional(text->bytes()) : std::nullopt;
}

void LuaFileUtils::Dispose() {
    searchPaths_.clear();
    for (auto& [folder, package] : std::exchange(zipMap_, {}))
        if (package) package->unload(false);
    // Stays last, as this may give up the last reference to the object, whose members mustn't be
    // touched afterwards.
    instance = nullptr;
}

void LuaFileUtils::describe(ClassOf<LuaFileUtils>& it) { it.extends<Object>(); }
DORVO_CLASS(LuaFileUtils);

}  // namespace dorvo
