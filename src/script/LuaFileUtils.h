#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Value.h"
#include "engine/script/ScriptFunction.h"

namespace dorvo {

class AssetPackage;

/// Where the scripts' source comes from: the script cache in release builds, loose files found by search patterns in
/// development builds.
class LuaFileUtils : public Object {
public:
    static void describe(ClassOf<LuaFileUtils>& it);
    /// Made on first use.
    static const Ref<LuaFileUtils>& Instance();

    /// None when there is no such script.
    std::optional<Bytes> ReadFile(const std::string& name);
    /// A script of the cache that is compiled already; none otherwise.
    Ref<ScriptFunction> FindLoadedFile(const std::string& name);

    /// Adds the patterns of a development build, whatever is asked for. False on phones, which have no loose scripts.
    bool AddSearchPath(const std::string& pattern, bool front = false);
    bool RemoveSearchPath(const std::string& pattern);
    void AddSearchBundle(const std::string& name, const Ref<AssetPackage>& bundle);
    /// The first existing file for a module's name, with or without its ".lua"; none when there is none.
    std::optional<std::string> FindFile(std::string name);
    /// Where it was looked for, a line each.
    std::string FindFileError(const std::string& name);
    static const std::string& GetOSDir();
    void Dispose();

    bool beZip = false;  // scripts come from registered packages instead

private:
    std::optional<Bytes> ReadZipFile(const std::string& name);

    static Ref<LuaFileUtils> instance;

    bool inited2_ = false;
    std::vector<std::string> searchPaths_;
    std::map<std::string, Ref<AssetPackage>> zipMap_;
};

}  // namespace dorvo
