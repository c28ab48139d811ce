/*
 * Fills the script cache at launch and then enters the game. Control passes from cacheLuaZip
 * through the unpacking of the archive to onLoaderComplete4, then to cacheZip, which checks and
 * parses the packages and starts a worker on their scripts; afterParserLua ends that and calls
 * finish. The archive has to be in the cache before the packages are extracted, since their
 * scripts are meant to replace its own. An archive that fails ends in a dialog from this step, and
 * packages that fail end in showErrorCon32 of the update stage.
 */
#include "launch/update/ScriptCacheStep.h"

#include <map>

#include "app/LoginScreens.h"
#include "base/DorvoIO.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "config/PackConfig.h"
#include "core/WatchFun.h"
#include "core/threads/ThreadManager.h"
#include "engine/files/Files.h"
#include "engine/object/Collections.h"
#include "engine/object/Text.h"
#include "engine/platform/CrashService.h"
#include "launch/Loading.h"
#include "launch/UILoading.h"
#include "launch/update/PatchDownloadStep.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "script/DorvoLuaInit.h"
#include "script/LuaConst.h"
#include "script/LuaScriptMgr.h"
#include "sdk/StartupContants.h"
#include "ui/DorvoUITools.h"
#include "update/UpdateVerControl.h"
#include "update/VersionListVO.h"
#include "update/unpacking/UnBytesThread.h"

namespace dorvo {
namespace {

using Steps = Tolvane::StartupContants;

/// The paths of the packages in a folder, by their numbers.
struct CachedPackages {
    // Both maps are sorted by number: the last entry is the newest, and a loop runs from old to
    // new. The parser in parsePackages relies on that order.
    std::map<std::int32_t, std::string> whole, series;

    // "0_12.pkg" lands in `whole` under 12 and "13.pkg" in `series` under 13; a name without a
    // number is skipped. The name is cut at its first dot, so "13.pkg.tmp" also gives 13 when that
    // ending is asked for.
    explicit CachedPackages(const std::string& folder, std::string_view ending = ".pkg") {
        for (const Ref<FileEntry>& file : Files::list(folder)) {
            if (file->isFolder || !file->path.ends_with(ending)) continue;
            const std::string name = file->name().substr(0, file->name().find('.'));
            const bool isWhole = name.starts_with("0_");
            if (std::optional<std::int32_t> number = text::to<std::int32_t>(name.substr(isWhole ? 2 : 0)))
                (isWhole ? whole : series)[*number] = file->path;
        }
    }
    /// Of the whole package that counts; -1 without one.
    std::int32_t wholeNumber() const { return whole.empty() ? -1 : whole.rbegin()->first; }
};

// Brings both ways of failing, the bad index and a thrown Error, down to false, so that the caller
// has one answer to test.
bool parses(const std::string& package) {
    try {
        return UpdateVerControl::parserPath(package, false, false, false) != UpdateVerControl::badIndex;
    } catch (const Error& error) {
        DorvoDebug::LogError(package, error.what());
        return false;
    }
}

/// A release identity that was started with loose scripts has them in the archive's place.
void cacheLooseScripts() {
    const std::string folder = LuaConst::luaDir();
    // Null unless the new loader is in use, and the loop below chooses by that between compiled
    // functions and plain source.
    const Ref<LuaState> compiler = DorvoCore::useNewLuaLoader() ? LuaScriptMgr::Instance->getLuaState() : nullptr;
    for (const Ref<FileEntry>& file : Files::list(folder, true)) {
        if (file->isFolder || file->extension() != ".lua") continue;
        // With the folder "/a/lua", the file "/a/lua/ui/main.lua" gives "ui/main.lua" and then the
        // name "ui.main". Slashes are skipped from the folder's length on, so it doesn't matter
        // whether the folder ends in one.
        const std::string below = file->path.substr(file->path.find_first_not_of('/', folder.size()));
        const std::string name = text::replace(below.substr(0, below.size() - 4), "/", ".");
        const Bytes source = Files::read(file->path);
        // A script that doesn't compile is logged and left out, and the others are still cached.
        try {
            if (compiler)
                DorvoLuaInit::addLuaCacheNew(name, compiler->compile(view(source), "@" + name));
            else
                DorvoLuaInit::addLuaByte(name, source);
        } catch (const ScriptError& error) {
            DorvoDebug::LogError("not read lua", name, error.what());
            DorvoLuaInit::warnOfFault(name, error);
        }
    }
}

}  // namespace

ScriptCacheStep::ScriptCacheStep() : LaunchStage("Loading1") {}
ScriptCacheStep::~ScriptCacheStep() = default;

// The archive ---------------------------------------------------------------------------------------------------------

void ScriptCacheStep::cacheLuaZip() {
    report("cacheLuaZip");
    if (DorvoCore::httpVersion->isOpen(EngObjectEnum::flag_67))
        CrashService::setAppVersion(DorvoCore::packclientVersion->APPVERSION + "." +
                                    std::to_string(DorvoCore::clientVersion->res_v));
    ThreadManager::checkTimeoutEnabled = true;
    // This way skips finish() too: nothing is cached or registered, and no package is looked at.
    if (!ToolUtils::isRelease() && !DorvoCore::testHotUpdate) return loading().enterGame();
    // Loose scripts replace the archive only. The packages are still laid over them by cacheZip.
    if (!LuaConst::looseScripts.empty()) {
        cacheLooseScripts();
        return cacheZip();
    }
    const std::string archive = DorvoServices::cacheFold + "/lua.zip";
    if (!Files::isFile(archive)) return cacheLuaZipError();

    if (Ref<UILoading> screen = UILoading::shown()) screen->stopPicRound();
    if (DorvoVer::code_name() == "KVRT_kr_kr" || updateStage().download->downPitchBool)
        LoginScreens::setProgress(0, false, 0.5f);
    LoginScreens::setProgress(0.6f, true, 10);
    Loading::setLabelText(DorvoLang::s18, false);
    unzipArchive(archive);
}

void ScriptCacheStep::unzipArchive(const std::string& path) {
    reportStep(Steps::start_load_lua_code);
    // A loader from an earlier call has to go before its successor takes the field.
    drop(loader);
    loader = newLoader({this, &ScriptCacheStep::onLoaderComplete4}, {this, &ScriptCacheStep::onArchiveError});
    loader->onGiveUp = {this, &ScriptCacheStep::cacheLuaZipError};
    Ref<ResTempData> request = DorvoUITools::createDeleteData();
    request->url = path;
    request->checkURLBool = false;
    // onLoaderComplete4 counts on this: it looks for the entries as a dictionary in the request's
    // data, not for files on disk.
    request->unziptoCache = true;
    request->Password = PackConfig::GetInstance()->Secret_Key;
    loader->load(request);
}

void ScriptCacheStep::onLoaderComplete4(DorvoEvent& event) {
    trace("loadLuaZip222");
    report("onLoaderComplete4");
    if (Ref<Dictionary> scripts = event.data.as<ResTempData>()->data.as<Dictionary>()) {
        for (auto& [name, script] : scripts->entries) {
            // The setting decides here what kind of value an entry holds, and cacheZip branches on
            // it again for the packages. It must not change between the two.
            if (DorvoCore::useNewLuaLoader())
                DorvoLuaInit::addLuaCacheNew(name.text(), script.as<ScriptFunction>());
            else
                DorvoLuaInit::addLuaByte(name.text(), script.bytes());
        }
    }
    drop(loader);
    reportStep(Steps::load_succ_lua_code);
    trace("luacache", DorvoLuaInit::luacache.size(), DorvoLuaInit::luacacheNew.size());
    cacheZip();
}

void ScriptCacheStep::cacheLuaZipError() {
    // The loader's error event and its giving up both lead here, and so does a missing archive.
    // While the first dialog is up, later calls do nothing.
    if (confirmWin_n7 != closed) return;
    report("cacheLuaZipError");
    reportStep(Steps::load_fail_lua_code);
    // The dialog's action is to quit. cacheZip isn't called from here, so the launch doesn't go on
    // without the archive.
    confirmWin_n7 = tell(reason(DorvoLang::s10), {DorvoLang::s3, {&updateStage(), &Loading1::quitGame2}});
}

// The packages --------------------------------------------------------------------------------------------------------

void ScriptCacheStep::cacheZip() {
    // The flag is set before any work is done, so a second call can't start another extraction
    // over the thread in unBytesTh.
    if (std::exchange(_cacheZip, true)) return;
    report("cacheZip");
    // Without the folder there is nothing to lay over the scripts cached so far.
    if (!Files::isFolder(updateStage().packageFolder())) {
        LoginScreens::setProgress(0.7f, true, 0.5f);
        return finish();
    }
    LoginScreens::setProgress(0.7f, true, 8);
    // The check has to come first: it deletes the packages beyond the installed version, and
    // parsePackages lists the folder anew and takes what it finds there.
    if (!checkPKG2() || !parsePackages()) return updateStage().showErrorCon32();
    DorvoCore::useNewLuaLoader() ? addLuaCacheNew() : addLuaCache();
}

/// Whether a whole package and a series without gaps lead up to `res_v`. What lies beyond it is left from an install
/// that didn't end, and goes; but from half of one the next download goes on, once the server names it again.
bool ScriptCacheStep::checkPKG2() {
    report("checkPKG2");
    const std::int32_t last = DorvoCore::clientVersion->res_v;
    // With a version of 0 or less no package is expected, so nothing is tested and nothing
    // deleted.
    if (last <= 0) return true;
    CachedPackages packages(updateStage().packageFolder());
    const CachedPackages unfinished(updateStage().packageFolder(), ".pkg.tmp");
    for (auto* kind : {&packages.whole, &packages.series}) {
        // upper_bound gives the first number above `last`. The entry leaves the map along with its
        // file, so that wholeNumber() below sees only what remains: at version 15, a whole package
        // 16 goes and an older 12 counts again.
        for (auto beyond = kind->upper_bound(last); beyond != kind->end(); beyond = kind->erase(beyond))
            DorvoIO::DeleteFile(beyond->second);
    }
    for (auto* kind : {&unfinished.whole, &unfinished.series})
        for (const auto& [number, path] : *kind)
            if (number <= last && !DorvoCore::noNeedUpdate) DorvoIO::DeleteFile(path);  // else it may still be missing
    // A series only holds changes, so it needs a whole package to start from.
    if (packages.whole.empty()) return false;
    // At version 15 with the whole package 12, the numbers 15, 14 and 13 must all be there. If the
    // whole package is 15 itself, the loop doesn't run and no series is needed.
    for (std::int32_t number = last; number > packages.wholeNumber(); --number)
        if (!packages.series.contains(number)) return false;
    return true;
}

/// False when one is damaged: without it the game would run on a mixture of versions.
bool ScriptCacheStep::parsePackages() {
    reportStep(Steps::start_parse_patches);
    WatchFun::start();
    Loading::setLabelText(DorvoLang::s19 + "...", false);
    const CachedPackages packages(updateStage().packageFolder());
    // Only the newest whole package is parsed, and before the series, because what is parsed later
    // prevails.
    if (!packages.whole.empty() && !parses(packages.whole.rbegin()->second)) return false;
    for (const auto& [number, path] : packages.series)  // one from before the whole package would undo it
        if (number > packages.wholeNumber() && !parses(path)) return false;
    WatchFun::stop("parser pkg");
    reportStep(Steps::parse_succ_patches);
    reportFunnel("5");
    return true;
}

void ScriptCacheStep::addLuaCache() {
    report("addLuaCache");
    newExtraction().run1();
}

void ScriptCacheStep::addLuaCacheNew() {
    report("addLuaCacheNew");
    newExtraction().run2();
}

UnBytesThread& ScriptCacheStep::newExtraction() {
    // The queue has to exist before the thread gets it as completeCall. It leads back to
    // afterParserLua, which lets go of both.
    Loading1::delDictQueue = create<RequestMessageQueue>(
        "afterParserLua", attempting(RequestMessageQueue::QueueCallback(this, &ScriptCacheStep::afterParserLua)));
    unBytesTh = create<UnBytesThread>();
    unBytesTh->completeCall = Loading1::delDictQueue;
    // The reference is good only as long as unBytesTh holds the thread.
    return *unBytesTh;
}

void ScriptCacheStep::afterParserLua(const Ref<Object>&, const Value& packages) {
    // The field is emptied and its thread ended in one go, so this may run only once for each
    // newExtraction().
    std::exchange(unBytesTh, nullptr)->killThread();
    Loading1::delDictQueue = nullptr;
    // What the game has downloaded comes anew. An expansion wouldn't, so there it goes without the script.
    for (const Value& package : packages.as<List>()->items)
        if (Files::above(package.text()) == updateStage().packageFolder()) return updateStage().showErrorCon32();
    // Reached only if none of the listed packages lies directly in the download folder.
    reportFunnel("4");
    finish();
}

void ScriptCacheStep::finish() {
    // Registration comes after the archive and the packages, when the cache has its final content,
    // and before the game is entered.
    DorvoLuaInit::RegisterFunc();
    trace("lua register2222,", DorvoLuaInit::luacache.size());
    updateStage().download->closeFailureDialog();
    loading().enterGame();
}

void ScriptCacheStep::describe(ClassOf<ScriptCacheStep>& it) {
    it.extends<LaunchStage>();
    it.holds(&ScriptCacheStep::loader, &ScriptCacheStep::unBytesTh);
}
DORVO_CLASS(ScriptCacheStep);

}  // namespace dorvo
