#pragma once
#include <map>
#include <string>

#include "engine/script/ScriptFunction.h"

namespace dorvo {

/// The script cache of release builds, by dotted module name, and the `require` that takes its scripts from there. The
/// old loader keeps their source, the new one compiled functions. The launch fills it, on workers too, while the main
/// thread leaves it alone.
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

    /// Once: has the host start the scripts' state, with this `require` in it.
    ///
    /// A module runs when it is first required, and again when the cache has got it anew. What is in no cache may still
    /// be a native library. A missing module answers true.
    static void RegisterFunc();

    static std::map<std::string, Bytes> luacache;
    static std::map<std::string, Ref<ScriptFunction>> luacacheNew;
    static inline bool inited = false;
};

}  // namespace dorvo
