#pragma once
#include <set>

#include "engine/script/ScriptState.h"

namespace dorvo {

/// The scripts' state as the host runs it: it reads script files through `LuaFileUtils` and starts with the bootstrap
/// script. In release builds its scripts were downloaded, and it is confined.
class LuaState : public ScriptState {
public:
    static void describe(ClassOf<LuaState>& it);
    LuaState();

    /// Runs the bootstrap script, once.
    void Start();
    void DoString(std::string_view chunk, const std::string& chunkName);
    /// Runs a script file, in release builds one from the script cache. Fails when there is none.
    void DoFile(const std::string& fileName);
    /// None when there is no such function. The log says so, unless `useLog` is off.
    Ref<ScriptFunction> GetFunction(const std::string& dottedName);
    /// A reference that should be there and isn't is a script error or a log line, as `DorvoCore::luastateBool` says.
    static void CheckNull(const Ref<ScriptFunction>& reference, const std::string& message);

    static inline bool useLog = true;  // the runtime's own log lines

private:
    bool start_ed_ = false;
    std::set<std::string> found_;  // names that had a function once
};

}  // namespace dorvo
