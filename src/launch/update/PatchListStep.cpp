/*
 * Gets the patch list from the cache, the app package or the server, checks it and passes control
 * on to the package check or the download. loadPatches2 is the single entrance, for the first
 * attempt as for every repeat, and whatever the source the text ends up in onLoaderComplete23.
 * Request errors, time-outs and unreadable lists share one failure count. Once the cache has been
 * distrusted, the force flag stays set for the rest of the stage's life. The download step can
 * come back here through renewCachedList when the packages don't fit the list.
 */
#include "launch/update/PatchListStep.h"

#include "app/GameuiPanel.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "core/threads/ThreadManager.h"
#include "engine/files/Files.h"
#include "launch/Loading.h"
#include "launch/update/PatchDownloadStep.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "sdk/CollectionManager.h"
#include "sdk/StartupContants.h"
#include "update/PatchesVO.h"
#include "update/PkgCrcQueue.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using Steps = Tolvane::StartupContants;
using Tolvane::CollectionManager;

constexpr float patience = 10;  // seconds
constexpr std::int32_t attempts = 2;

std::string cachedList() { return StringUtils::remove2Line(CacheFolder::path + "/Patches.json"); }

/// A size that is no number would fail only at the download, where nobody asks for another list.
bool hasProperSizes(const PatchesVO& list) {
    // Reads every size once just to provoke the FormatError now, while another list can still be
    // requested.
    try {
        for (const auto& [key, patch] : list.dict->entries) list.getSize(key.toText());
        return true;
    } catch (const FormatError& error) {
        DorvoDebug::LogWarning("patches error", error.what());
        return false;
    }
}

}  // namespace

PatchListStep::PatchListStep() : LaunchStage("Loading1") {}
PatchListStep::~PatchListStep() = default;

void PatchListStep::loadPatches2() {
    report("loadPatches2");
    reportStep(Steps::before_request_patches_xml);
    // A repeat can begin while an earlier time-out is pending; left running, it would count as a
    // failure of the new attempt.
    clearSetTimeout(std::exchange(patches_time_n, 0));
    // The first failure makes the count 1 and leads to a second attempt. The second makes it 2: it
    // goes back to 0 and the player is asked, so a yes buys two more attempts.
    if (Patches_loadN >= attempts) {
        Patches_loadN = 0;
        return showErrorCon1();
    }
    if (DorvoCore::httpVersion->logRec == 1) loadPatches_force = true;
    if (DorvoCore::testHotUpdate) return request();
    if (DorvoCore::isTest3()) return onLoaderCompleteFromCache(packagedText("config/Patches"));
    bool isCurrent = !loadPatches_force && DorvoCore::httpVersion->res_version == DorvoCore::clientVersion->res_version;
    const std::string text = isCurrent ? cachedText(cachedList()) : "";
    // Must be set before the list is processed, since that may already call renewCachedList. An
    // empty text counts as no cached list and leads to the server.
    isFromEarlierRun_ = !text.empty();
    isFromEarlierRun_ ? onLoaderComplete23(text) : request();
}

// True means that the steps have already begun again, so the caller must return at once. The
// forced request clears isFromEarlierRun_, so a second call gives false and the two steps can't
// send each other round in circles.
bool PatchListStep::renewCachedList() {
    if (!isFromEarlierRun_) return false;
    trace("the cached patch list may be wrong");
    loadPatches_force = true;
    loadPatches2();
    return true;
}

void PatchListStep::request() {
    // The old list goes before the request, so a launch that is cut short can't find it again.
    Loading::deleteCached(cachedList());
    drop(loader);
    loader = newLoader({this, &PatchListStep::onLoaderComplete22}, {this, &PatchListStep::onLoadError2});
    const Ref<VersionListVO>& remote = DorvoCore::httpVersion;
    const std::string url =
        DorvoCore::isTest2() ? innerAddress("Patches.json")
                             : StringUtils::remove2Line(remote->res_url + "/" + updateStage().appVer + "/Patches.json");
    // Armed before the load begins, so that the handlers find the number of the timer to clear
    // however soon they are called.
    patches_time_n = setTimeout({this, &PatchListStep::later_load_patches}, patience, getReportSign());
    GameuiPanel::addReportURL(url);
    loader->load(textRequest(url + "?" + (loadPatches_force ? freshQuery() : remote->res_version), cachedList()));
}

void PatchListStep::onLoaderComplete22(DorvoEvent&) {
    report("onLoaderComplete22");
    reportStep(Steps::load_succ_patches_xml);
    clearSetTimeout(std::exchange(patches_time_n, 0));
    // Text and address are copied out first, because the loader is dropped before they are used.
    const std::string text = loader->getText(), url = loader->url();
    drop(loader);
    // On failure checkPatchError has already started the next attempt or shown the dialog, so all
    // that is left is the report.
    if (!checkPatchError(text)) {
        trace("onLoaderComplete22 error1");
        return CollectionManager::OnPatchDownloadError("-1", url, "patches.xml parse error. url : " + url);
    }
    moveBar(0.5f, 0.5f);
    // Written only after the text has proved to be a list; an error page must not mark the cache
    // as up to date.
    DorvoCore::clientVersion->writeToCacheAfterUpdate2();
    onLoaderComplete23(text);
}

void PatchListStep::onLoaderCompleteFromCache(const std::string& text) {
    report("onLoaderCompleteFromCache");
    DorvoCore::clientVersion->writeToCacheAfterUpdate2();
    onLoaderComplete23(text);
}

// Failures ------------------------------------------------------------------------------------------------------------

void PatchListStep::onLoadError2(DorvoEvent& event) {
    if (Ref<DorvoLoader> failed = event.target.as<DorvoLoader>()) {
        trace(failed->getError());
        if (const std::string url = failed->url(); failed->resData())
            CollectionManager::OnPatchDownloadError("-1", url, "patches.xml request error. url : " + url);
    }
    onRequestFailed();
}

// Silence for ten seconds counts just like a request error.
void PatchListStep::later_load_patches(const Arguments&) { onRequestFailed(); }

void PatchListStep::onRequestFailed() {
    report("onLoadError2");
    // After a time-out the loader may still be at work, so it is let go before the next attempt
    // makes its own.
    drop(loader);
    clearSetTimeout(std::exchange(patches_time_n, 0));
    reportStep(Steps::load_fail_patches_xml);
    trace("---error---");
    ++Patches_loadN;
    try_loadPatches({});
}

void PatchListStep::showErrorCon1() {
    if (confirmWin_n2 != closed) return;
    report("showErrorCon1");
    confirmWin_n2 = ask(reason(DorvoLang::s13), {DorvoLang::s2, {this, &PatchListStep::try_loadPatches}},
                        {DorvoLang::s3, {&updateStage(), &Loading1::quitGame}});
    trace(DorvoLang::s2, DorvoLang::s3);
}

// Serves both the silent repeat and the dialog's button. The dialog's number is cleared here, or
// showErrorCon1 would take it for open and never ask again.
bool PatchListStep::try_loadPatches(const Value&) {
    report("try_loadPatches");
    CollectionManager::OnPatchDownloadRetry();
    confirmWin_n2 = closed;
    Loading::deleteCached(cachedList());
    loadPatches_force = true;
    loadPatches2();
    return true;
}

/// False when the text is no list; then the next attempt is under way. A server's error text may be JSON as well, and
/// taken for a list without patches it would delete every package.
bool PatchListStep::checkPatchError(const std::string& text) {
    report("checkPatchError");
    DorvoCore::patches = create<PatchesVO>();
    PatchesVO& list = *DorvoCore::patches.get();
    // The list must parse, name its highest version and have readable sizes. The second condition
    // turns away JSON that is something else, such as an error message.
    if (list.parser(text) && list.namesMaxVersion && hasProperSizes(list)) return true;
    trace("the patch list can't be read", text.size());
    // An unreadable cached list counts too, which leaves one request to the server before the
    // player is asked.
    ++Patches_loadN;
    // Ends the life of the object behind `list`, which must not be touched from here on.
    DorvoCore::patches = nullptr;
    Loading::deleteCached(cachedList());
    loadPatches_force = true;
    loadPatches2();
    return false;
}

// With a list ---------------------------------------------------------------------------------------------------------

void PatchListStep::onLoaderComplete23(const std::string& text) {
    report("onLoaderComplete23");
    // A downloaded text is checked here for the second time; for a cached or packaged one this is
    // the first check.
    if (!checkPatchError(text)) return trace("onLoaderComplete22 error2");
    ThreadManager::checkTimeoutEnabled = false;
    reportStep(Steps::parse_succ_patches_xml);
    const std::int32_t newest = DorvoCore::patches->MaxVersion;
    const Ref<VersionListVO>& cached = DorvoCore::clientVersion;
    trace("MaxVersion", newest, cached->res_v, ToolUtils::isRelease2());
    if (newest == 0) {
        cached->writeToCacheAfterUpdate(0, true);
        Loading::deleteCached(DorvoServices::cacheFold + "/update");
    }
    // A list that named a package without having it leaves that number behind, and no true one may ever get past it.
    if (cached->res_v > 0 && !Files::isFolder(updateStage().packageFolder())) {
        // The folder is gone although packages are noted. A cached list is replaced first; only a
        // fresh one may decide about the note. With `res_v` 9 and 7 as the newest the note is
        // rewritten, with 9 and 9 it stays.
        if (renewCachedList()) return;
        if (newest < cached->res_v) cached->writeToCacheAfterUpdate(0, true);
    }
    // Reads `res_v` after the correction above. The 1 keeps an empty list out: newest 0 is never
    // checked, while newest 3 with nothing installed is.
    bool isChecked = newest >= std::max(cached->res_v, 1) && !DorvoCore::noNeedUpdate &&
                     DorvoCore::httpVersion->isOpen(EngObjectEnum::flag_76);
    if (isChecked)
        checkCachedPackages();
    else
        updateStage().download->_startDownLoadPKg();
}

void PatchListStep::checkCachedPackages() {
    Loading::setLabelText(DorvoLang::s14 + "...", false);
    if (DorvoCore::httpVersion->isOpen(EngObjectEnum::flag_68))
        PkgCrcQueue::check(updateStage().packageFolder());
    else
        ThreadManager::Instance()->pkgCRC_check(updateStage().appVer);
}

void PatchListStep::afterPKg_CRC(std::int32_t result) {
    report("afterPKg_CRC");
    PatchDownloadStep& download = *updateStage().download;
    // 0 is the only good result. With any other the cached list is suspected before the packages
    // are, and the dialog appears only when the list is fresh already.
    if (result == 0)
        download._startDownLoadPKg();
    else if (!renewCachedList())
        updateStage().showErrorCon32();
    CollectionManager::OnPatchCrcValid(download.url(), result == 0 ? "crc success" : "crc fail");
}

void PatchListStep::describe(ClassOf<PatchListStep>& it) {
    it.extends<LaunchStage>();
    it.holds(&PatchListStep::loader);
}
DORVO_CLASS(PatchListStep);

}  // namespace dorvo
