#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/script/ScriptFunction.h"

namespace dorvo {

/// The script cache of release builds, by dotted module name, from which `require` takes its scripts. The old loader
/// keeps their source, the new one compiled functions. The launch fills it, on workers too, while the main thread
/// leaves it alone.
///
/// The runtime's own scripts are found by their short names as well.
class DorvoLuaInit {
public:
    // Each cuts a trailing ".lua" off the name and replaces what was there.
    static void addLuaByte(const std::string& name, const Bytes& bytes);
    /// `function` is none for a script that couldn't be compiled.
    static void addLuaCacheNew(const std::string& name, const Ref<ScriptFunction>& function);

    // Both leave the script in the cache.
    static const Bytes* FindBytes(const std::string& name);
    static Ref<ScriptFunction> FindLoadedFile(const std::string& name);

    /// Adds the runtime's own scripts as the app ships them. What an archive or update has brought already stays.
    static void addRuntimeScripts(ScriptState& state);

    /// Once, when the cache is complete: `require` takes its scripts from here, and the host starts the scripts' state.
    static void RegisterFunc();

    // For `require`, by the exact key and in the cache of the active loader.
    static bool has(const std::string& key);
    /// The module as a function that hasn't run; none when there is none or it can't be compiled.
    static Ref<ScriptFunction> compile(const std::string& key, ScriptState& state);
    /// A line on standard error that says why a script won't be there: `require` only answers `true`. From any thread.
    static void warnOfFault(const std::string& name, const std::exception& error);
    /// The new loader says nothing.
    static void warnIfMissing(const std::string& key);
    /// A module leaves the cache when it has run.
    static void drop(const std::string& key);

    static constexpr std::string_view ownPrefix = "dorvo.zorBex.";  // of the runtime's own scripts
    static std::map<std::string, Bytes> luacache;
    static std::map<std::string, Ref<ScriptFunction>> luacacheNew;
    static inline bool inited = false;
};

}  // namespace dorvo
