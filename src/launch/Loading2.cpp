/*
 * Fills the cache from the app's own files on a first install and then lets Loading3 ask for the
 * remote configuration. The steps run one after another in a single call, and an exception from
 * one of them ends in a dialog whose button quits, so Loading3 goes on only after a complete run.
 */
#include "launch/Loading2.h"

#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/scene/World.h"
#include "launch/Loading.h"
#include "launch/Loading3.h"
#include "script/LuaConst.h"
#include "sdk/StartupContants.h"
#include "update/VersionControl.h"
#include "update/VersionListVO.h"

namespace dorvo {

void Loading2::writeApkVersionToCache() {
    report("writeApkVersionToCache");
    trace("version写入cache");
    try {
        std::string configuration = packagedText(DorvoServices::version);
        // Written before the archive: Loading3::init() wants both files, so a launch that breaks
        // off in between leaves no archive and the filling is repeated.
        Files::write(VersionControl::getXMLPath(), configuration + "\n");
        unziplua(configuration);
    } catch (const std::exception& error) {
        return cacheLuaZipError(error);
    }
    onLoaderComplete3();
}

void Loading2::unziplua(const std::string& configuration) {
    report("unziplua");
    reportStep(Tolvane::StartupContants::start_unzip_lua);
    // The cache now holds the app's own configuration, so the same text serves as the cached
    // record and needn't be read back.
    DorvoCore::clientVersion = create<VersionListVO>(true);
    // Thrown so that a refused text ends in the same dialog as a failed write.
    if (!DorvoCore::clientVersion->parser(configuration)) throw Error("the app's configuration can't be read");
    Loading::showBB();
    Loading3::takeChannelCode();
    if (!ToolUtils::isRelease() || DorvoVer::luaFromOBB()) return;

    const std::string source = DorvoServices::lua + "lua.zip", target = DorvoServices::cacheFold + "/lua.zip";
    // Old scripts go even when no archive is copied below; otherwise they would stay beside
    // scripts that come from elsewhere.
    Loading::deleteCached(DorvoServices::cacheFold + "/lua");
    Loading::deleteCached(target);
    if (DorvoVer::luaFromEXP() || !LuaConst::looseScripts.empty()) return;
    trace("解压luazip", source, target);
    Files::copy(Folders::plainPath(source), target);
}

void Loading2::onLoaderComplete3() {
    report("onLoaderComplete3");
    loading().ld3->loadHttpVersion();
}

void Loading2::cacheLuaZipError(const std::exception& error) {
    report("cacheLuaZipError");
    LogError("the cache can't be filled", error.what());
    // The cast gives null for other kinds of exception, which then get the general text.
    const auto* refused = dynamic_cast<const FileError*>(&error);
    tell(refused && refused->isDiskFull() ? DorvoLang::s311 : DorvoLang::s10,
         {DorvoLang::s3, {this, &Loading2::quitGame}});
}

bool Loading2::quitGame(const Value&) {
    report("quitGame");
    // A half-filled cache mustn't be met by the next launch.
    Loading::removeAllCache();
    World::quit();
    return true;
}

void Loading2::describe(ClassOf<Loading2>& it) { it.extends<LaunchStage>(); }
DORVO_CLASS(Loading2);

}  // namespace dorvo
