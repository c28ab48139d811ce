#pragma once
#include "launch/LaunchStage.h"

namespace dorvo {

class UnBytesThread;

/// Fills the script cache and enters the game. First come the scripts of the archive "lua.zip", then those of the
/// packages in their order, so that the newest of each wins. Workers unpack both, and meanwhile the script state may be
/// lent to them.
class ScriptCacheStep : public LaunchStage {
public:
    static void describe(ClassOf<ScriptCacheStep>& it);
    ScriptCacheStep();
    ~ScriptCacheStep() override;

    void cacheLuaZip();

private:
    void unzipArchive(const std::string& path);
    void onLoaderComplete4(DorvoEvent&);
    void onArchiveError(DorvoEvent&) { cacheLuaZipError(); }
    void cacheLuaZipError();
    void cacheZip();
    bool checkPKG2();
    bool parsePackages();
    void addLuaCache();
    void addLuaCacheNew();
    UnBytesThread& newExtraction();
    void afterParserLua(const Ref<Object>&, const Value&);
    void finish();

    Ref<DorvoLoader> loader;
    Ref<UnBytesThread> unBytesTh;
    bool _cacheZip = false;  // the packages are parsed only once
    std::int32_t confirmWin_n7 = closed;
};

}  // namespace dorvo
