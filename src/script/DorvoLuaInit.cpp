#include "script/DorvoLuaInit.h"

#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "engine/files/Files.h"
#include "script/LuaConst.h"
#include "script/LuaScriptMgr.h"

namespace dorvo {
namespace {

/// A module's entry stays in the cache until it has run: one that fails may be tried again. While it runs, whoever
/// requires it gets what it has stored so far, or true.
constexpr std::string_view installRequire = R"(
local find, drop = ...
local loaded, preload, running = package.loaded, package.preload, {}

function require(name)
    name = name:gsub("/", ".")
    if not running[name] then
        local module = find(name, preload[name] ~= nil)
        if not module and loaded[name] == nil then module = preload[name] end
        if module then
            running[name] = true
            local done, value = pcall(module)
            running[name] = nil
            if not done then error(value, 0) end
            if value ~= nil then loaded[name] = value end
        end
        drop(name)
        if loaded[name] == nil then loaded[name] = true end
    end
    local value = loaded[name]
    return value == nil or value
end
)";

bool isNew = false;  // which loader `require` was made for

std::string withoutEnding(const std::string& name) {
    return name.ends_with(".lua") ? name.substr(0, name.size() - 4) : name;
}

template <class T>
auto entry(std::map<std::string, T>& cache, const std::string& name) {
    auto found = cache.find(name);
    return found != cache.end() ? found : cache.find("dorvo.zorBex." + name);
}

/// The module as a function that hasn't run; none when there is none or it can't be compiled.
Ref<ScriptFunction> find(std::string name, bool isNative) {
    if (isNew != DorvoCore::useNewLuaLoader())
        DorvoDebug::LogError(isNew ? "useNewLuaLoader == false" : "useNewLuaLoader == true");
    if (isNew) return DorvoLuaInit::FindLoadedFile(name);
    const Bytes* source = DorvoLuaInit::FindBytes(name);
    if (!source) {
        if (!isNative) DorvoDebug::LogWarning("lua not find", name);
        return nullptr;
    }
    try {
        return LuaScriptMgr::Instance->getLuaState()->compile(view(*source), "@" + name);
    } catch (const ScriptError& error) {
        DorvoDebug::LogError("not read lua", name, source->size(), error.what());
        return nullptr;
    }
}

void drop(std::string name) {
    auto& sources = DorvoLuaInit::luacache;
    auto& functions = DorvoLuaInit::luacacheNew;
    if (isNew) {
        if (auto found = entry(functions, name); found != functions.end()) functions.erase(found);
    } else {
        if (auto found = entry(sources, name); found != sources.end()) sources.erase(found);
    }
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

void DorvoLuaInit::addRuntimeScripts(ScriptState& state) {
    for (const Ref<FileEntry>& file : Files::list(LuaConst::zorbexDir())) {
        std::string name = "dorvo.zorBex." + withoutEnding(file->name());
        if (luacache.contains(name) || luacacheNew.contains(name)) continue;
        const Bytes& source = luacache[name] = Files::read(file->path);
        if (DorvoCore::useNewLuaLoader()) luacacheNew[name] = state.compile(view(source), "@" + name);
    }
}

void DorvoLuaInit::RegisterFunc() {
    if (std::exchange(inited, true)) return;
    isNew = DorvoCore::useNewLuaLoader();
    const Ref<LuaScriptMgr> host = LuaScriptMgr::Instance;
    host->Init();
    DorvoDebug::Log(isNew ? "_RegisterFuncNew.LuaCacheNew" : "LuaCache", luacache.size(), luacacheNew.size());
    if (Ref<LuaState> state = host->getLuaState()) {
        auto install = state->compile(installRequire, "=require");
        install->call({state->native("require", &find), state->native("require", &drop)});
    }
    host->loadLuas();
}

}  // namespace dorvo
