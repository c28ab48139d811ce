/*
 * Installs the scripts' own `require`, a Lua function backed by four native ones. The Lua side
 * chooses the name, runs the module and keeps its result in `package.loaded`; the native side
 * finds and compiles the source, in the script cache or among the loose files. `has` helps to
 * settle the name, `compile` gives the function, `miss` words the error when there is none, and
 * `done` clears the cache entry at the end.
 */
#include "script/LuaRequire.h"

#include <algorithm>

#include "base/ToolUtils.h"
#include "engine/files/Files.h"
#include "engine/script/ScriptState.h"
#include "script/DorvoLuaInit.h"
#include "script/LuaConst.h"
#include "script/LuaFileUtils.h"

namespace dorvo {
namespace {

// Slashes become dots, and the runtime's prefix is tried only if the plain name is unknown.
// `running` breaks circles: a module required again while it runs yields what it has stored so
// far, or `true`. A failed run puts the earlier value back. `compile` is asked even for loaded
// modules, so a script newly put into the cache replaces the loaded one at the next `require`.
// Level 3 blames a missing module on the caller of `require`, past `bringIn` and `require` itself.
constexpr std::string_view install = R"(
local ownPrefix, has, compile, done, miss = ...
local error, ipairs, type, xpcall = error, ipairs, type, xpcall
local package, loaded, running = package, package.loaded, {}
local keepTrace = package.preload["dorvo.runtime"]().keepTrace

-- The standard searchers would read any folder of the system. That of `package.preload` stays.
package.path, package.cpath = "", ""
for i = #package.loaders, 2, -1 do package.loaders[i] = nil end

local function search(name)
    for _, searcher in ipairs(package.loaders) do
        local module = searcher(name)
        if type(module) == "function" then return module end
    end
end

local function run(name, module)
    local before = loaded[name]
    running[name] = true
    local ran, value = xpcall(module, keepTrace, name)
    running[name] = nil
    if not ran then
        loaded[name] = before  -- not what it has stored so far
        error(value, 0)
    end
    if value ~= nil then loaded[name] = value end
end

local function bringIn(name)
    local isLoaded = loaded[name] ~= nil
    local module = compile(name, isLoaded) or not isLoaded and search(name)
    if module then
        run(name, module)
    elseif not package.preload[name] then
        local complaint = miss(name, isLoaded)
        if complaint then error(complaint, 3) end
    end
    done(name)
    if loaded[name] == nil then loaded[name] = true end
end

function require(name)
    if type(name) ~= "string" then error("a module's name is a text, not " .. type(name), 2) end
    name = name:gsub("/", ".")
    if loaded[name] == nil and not package.preload[name] and not has(name) then
        local own = ownPrefix .. name
        if loaded[own] ~= nil or has(own) then name = own end
    end
    if not running[name] then bringIn(name) end
    local value = loaded[name]
    return value == nil or value
end
)";

// Once registration has run, the cache also serves builds that aren't release builds.
bool isCached() { return DorvoLuaInit::inited || ToolUtils::isRelease(); }

std::string withSlashes(std::string module) {
    std::ranges::replace(module, '.', '/');
    return module;
}

/// The loose file of exactly this module.
std::optional<std::string> fileOf(const std::string& module) {
    std::string ownFolder = LuaConst::zorbexDir() + "/";
    if (module.starts_with(DorvoLuaInit::ownPrefix)) {
        std::string path = ownFolder + withSlashes(module.substr(DorvoLuaInit::ownPrefix.size())) + ".lua";
        return Files::isFile(path) ? std::optional(path) : std::nullopt;
    }
    std::optional<std::string> path = LuaFileUtils::Instance()->FindFile(withSlashes(module) + ".lua");
    // The search patterns cover the runtime's own folder too. Refusing a hit there makes `require`
    // go on to the prefixed name, so that such a module isn't loaded twice under two names.
    return path && Files::isFile(*path) && !path->starts_with(ownFolder) ? path : std::nullopt;
}

bool has(std::string module) { return isCached() ? DorvoLuaInit::has(module) : fileOf(module).has_value(); }

/// The module as a function that hasn't run; none when there is nothing to run.
Ref<ScriptFunction> compile(std::string module, bool isLoaded) {
    if (isCached()) return DorvoLuaInit::compile(module, *ScriptState::running());
    // A loose file stays on disk after it has run, so without this check each `require` would run
    // it again.
    std::optional<std::string> path = isLoaded ? std::nullopt : fileOf(module);
    return path ? ScriptState::running()->compile(view(Files::read(*path)), "@" + module) : nullptr;
}

void done(std::string module) {
    if (isCached()) DorvoLuaInit::drop(module);
}

/// The error that a module is without a script, where it is one.
std::optional<std::string> miss(std::string module, bool isLoaded) {
    if (isCached()) DorvoLuaInit::warnIfMissing(module);
    // With the cache, a missing script is no error for the caller: `require` answers `true`.
    if (isCached() || isLoaded) return std::nullopt;
    return "module '" + module + "' not found:" + LuaFileUtils::Instance()->FindFileError(withSlashes(module));
}

}  // namespace

void installRequire(ScriptState& state) {
    // The arguments must keep the order in which the script's first line unpacks them. The preload
    // entry "dorvo.runtime" has to exist by now, because the script calls it right away.
    state.compile(install, "=require")
        ->call({DorvoLuaInit::ownPrefix, state.native("require", &has), state.native("require", &compile),
                state.native("require", &done), state.native("require", &miss)});
}

}  // namespace dorvo
