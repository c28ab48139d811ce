/*
 * Keeps the scripts of release builds by module name and starts the script host once. The add
 * functions and `addRuntimeScripts` fill the maps, and `RegisterFunc` then fixes which loader
 * counts. From there `has`, `compile` and `drop` work on that loader's map, which is how a module
 * passes from the cache into `require`.
 */
#include "script/DorvoLuaInit.h"

#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "script/LuaConst.h"
#include "script/LuaScriptMgr.h"

namespace dorvo {
namespace {

bool registeredNew = false;  // which loader was active when the cache was complete

// Follows the configuration until `RegisterFunc` has run and is fixed afterwards, so a later
// switch can't send lookups to the other map.
bool isNew() { return DorvoLuaInit::inited ? registeredNew : DorvoCore::useNewLuaLoader(); }

std::string withoutEnding(const std::string& name) {
    return name.ends_with(".lua") ? name.substr(0, name.size() - 4) : name;
}

// The exact name wins over the runtime's own script: "list" is tried first, then
// "dorvo.zorBex.list". The result may be the map's end, which callers must check.
template <class T>
auto entry(std::map<std::string, T>& cache, const std::string& name) {
    auto found = cache.find(name);
    return found != cache.end() ? found : cache.find(std::string(DorvoLuaInit::ownPrefix) + name);
}

}  // namespace

std::map<std::string, Bytes> DorvoLuaInit::luacache;
std::map<std::string, Ref<ScriptFunction>> DorvoLuaInit::luacacheNew;

void DorvoLuaInit::addLuaByte(const std::string& name, const Bytes& bytes) { luacache[withoutEnding(name)] = bytes; }
void DorvoLuaInit::addLuaCacheNew(const std::string& name, const Ref<ScriptFunction>& function) {
    luacacheNew[withoutEnding(name)] = function;
}

const Bytes* DorvoLuaInit::FindBytes(const std::string& name) {
    auto found = entry(luacache, name);
    return found == luacache.end() ? nullptr : &found->second;
}
Ref<ScriptFunction> DorvoLuaInit::FindLoadedFile(const std::string& name) {
    auto found = entry(luacacheNew, name);
    return found == luacacheNew.end() ? nullptr : found->second;
}

bool DorvoLuaInit::has(const std::string& key) { return isNew() ? luacacheNew.contains(key) : luacache.contains(key); }

Ref<ScriptFunction> DorvoLuaInit::compile(const std::string& key, ScriptState& state) {
    // A changed setting is only reported; the loader chosen at registration goes on.
    if (isNew() != DorvoCore::useNewLuaLoader())
        DorvoDebug::LogError(isNew() ? "useNewLuaLoader == false" : "useNewLuaLoader == true");
    if (!has(key)) return nullptr;
    if (isNew()) return luacacheNew[key];
    const Bytes& source = luacache[key];
    // A broken source ends as none, just as a missing one does, so the two log calls are what
    // tells them apart.
    try {
        return state.compile(view(source), "@" + key);
    } catch (const ScriptError& error) {
        DorvoDebug::LogError("not read lua", key, source.size(), error.what());
        warnOfFault(key, error);
        return nullptr;
    }
}

void DorvoLuaInit::warnOfFault(const std::string& name, const std::exception& error) {
    log::warning("the script " + name + " can't be used: " + error.what());
}

void DorvoLuaInit::warnIfMissing(const std::string& key) {
    if (!isNew() && !has(key)) DorvoDebug::LogWarning("lua not find", key);
}

void DorvoLuaInit::drop(const std::string& key) {
    if (isNew())
        luacacheNew.erase(key);
    else
        luacache.erase(key);
}

void DorvoLuaInit::addRuntimeScripts(ScriptState& state) {
    for (const Ref<FileEntry>& file : Files::list(LuaConst::zorbexDir())) {
        std::string name = std::string(ownPrefix) + withoutEnding(file->name());
        // An entry in either map is enough to keep the shipped script out.
        if (luacache.contains(name) || luacacheNew.contains(name)) continue;
        const Bytes& source = luacache[name] = Files::read(file->path);
        if (DorvoCore::useNewLuaLoader()) luacacheNew[name] = state.compile(view(source), "@" + name);
    }
}

void DorvoLuaInit::RegisterFunc() {
    if (std::exchange(inited, true)) return;
    // `inited` is true already, so `isNew()` reads this flag from here on. It has to be set before
    // the host starts and scripts are looked up.
    registeredNew = DorvoCore::useNewLuaLoader();
    const Ref<LuaScriptMgr> host = LuaScriptMgr::Instance;
    host->Init();
    DorvoDebug::Log(isNew() ? "_RegisterFuncNew.LuaCacheNew" : "LuaCache", luacache.size(), luacacheNew.size());
    host->loadLuas();
}

}  // namespace dorvo
