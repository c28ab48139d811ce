/*
 * Prepares a script state and runs code in it from text, files or loaded functions. The
 * constructor installs `require`, confines release builds and registers the basic classes, all
 * before `Start` runs the bootstrap script. `Start` goes through `DoFile`, which prefers an
 * already loaded function under the new loader and otherwise reads the source.
 */
#include "script/LuaState.h"

#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "engine/log/Log.h"
#include "engine/script/ScriptLooper.h"
#include "script/DorvoLuaInit.h"
#include "script/LuaConst.h"
#include "script/LuaFileUtils.h"
#include "script/LuaRequire.h"

namespace dorvo {

LuaState::LuaState() {
    LuaFileUtils::Instance()->AddSearchPath("");
    installRequire(*this);
    // Before the bootstrap script, which an update may replace.
    if (ToolUtils::isRelease()) confine();
    // What every script may meet at any time, however the other classes become known.
    for (const ClassInfo* info :
         {&classOf<Array>(), &classOf<Dictionary>(), &classOf<DictionaryEntry>(), &classOf<Enumerator>(),
          &classOf<RunningRoutine>(), &classOf<ScriptFunction>(), &classOf<ScriptLooper>()})
        registerClass(*info);
}

void LuaState::Start() {
    // Checked before `start_ed_` is set, so a start refused for a lent state can be repeated.
    if (isLent()) throw Error("the scripts can't start while their state is lent to a worker");
    // Set before the script runs: a bootstrap script that leads back here doesn't run again, and
    // neither does one that failed.
    if (std::exchange(start_ed_, true)) return;
    if (useLog) log::information("LuaState start");
    if (!ToolUtils::isRelease()) return DoFile(LuaConst::zorbexDir() + "/zorbex.lua");
    // Has to come before `DoFile`, which in release builds looks the bootstrap script up by module
    // name.
    DorvoLuaInit::addRuntimeScripts(*this);
    DoFile("dorvo.zorBex.zorbex");
}

void LuaState::DoString(std::string_view chunk, const std::string& chunkName) { run(chunk, chunkName); }

void LuaState::DoFile(const std::string& fileName) {
    const Ref<LuaFileUtils>& files = LuaFileUtils::Instance();
    // A function found here runs without arguments and its results are dropped. With none found,
    // the source is read as under the old loader.
    if (DorvoCore::useNewLuaLoader())
        if (Ref<ScriptFunction> loaded = files->FindLoadedFile(fileName)) return void(loaded->call({}));
    std::optional<Bytes> source = files->ReadFile(fileName);
    if (!source)
        throw ScriptError("cannot open " + fileName + ": No such file or directory" + files->FindFileError(fileName));
    // Lua takes a chunk name after "@" as a file name, so an error in "@ui/login.lua" is reported
    // as "ui/login.lua:12:".
    run(view(*source), "@" + fileName);
}

// A name that was never found is merely logged. One that was found before and is gone now goes to
// `CheckNull`, which throws or logs an error whatever `useLog` says.
Ref<ScriptFunction> LuaState::GetFunction(const std::string& dottedName) {
    Ref<ScriptFunction> found = function(dottedName);
    if (found)
        found_.insert(dottedName);
    else if (found_.contains(dottedName))
        CheckNull(found, dottedName + " not a lua function");
    else if (useLog)
        log::information("Lua function " + dottedName + " not exists");
    return found;
}

void LuaState::CheckNull(const Ref<ScriptFunction>& reference, const std::string& message) {
    if (reference) return;
    if (DorvoCore::luastateBool) throw ScriptError(message);
    DorvoDebug::LogError(message);
}

void LuaState::describe(ClassOf<LuaState>& it) {
    it.extends<ScriptState>();
    it.abstract();
}
DORVO_CLASS(LuaState);

}  // namespace dorvo
