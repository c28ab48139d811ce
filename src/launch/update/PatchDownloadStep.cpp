/*
 * Works out which patch packages are still missing and fetches them through the downloader
 * inherited from the base class. The start compares the installed number with the highest one in
 * the patch list and takes one of two paths: a single whole package, or a series in which each
 * finished package is noted before the next begins. A flag remembers the path, and completion and
 * retry go by it. Progress and failures come in as events. Either path, once done, ends in
 * onUnzipAllComplete, which hands the launch to the script cache. The patch list must be loaded
 * before the start.
 */
#include "launch/update/PatchDownloadStep.h"

#include <algorithm>
#include <cmath>

#include "app/GameuiPanel.h"
#include "base/DorvoMathUtils.h"
#include "base/ErrorEnum.h"
#include "base/StringUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "core/DorvoTimeUtils.h"
#include "engine/object/Text.h"
#include "launch/Loading.h"
#include "launch/update/PatchListStep.h"
#include "launch/update/ScriptCacheStep.h"
#include "resources/ResTempData.h"
#include "sdk/CollectionManager.h"
#include "sdk/SDKEventManager.h"
#include "sdk/StartupContants.h"
#include "services/DorvoLuaUtil.h"
#include "update/PatchesVO.h"
#include "update/VersionListVO.h"
#include "update/download/DorvoLoadPKGManager.h"
#include "update/download/UpdateManager.h"

namespace dorvo {
namespace {

using Steps = Tolvane::StartupContants;
using Tolvane::CollectionManager;

constexpr std::uint32_t mib = 1024 * 1024;
constexpr std::int32_t fatalCode = 12;
constexpr std::int32_t silentRetries = 2;  // in a run
constexpr double speedReportPause = 10;    // seconds

// Exactly 10 MiB, 10485760 bytes, already needs consent; one byte less doesn't, and on Wi-Fi no
// size does.
bool needsConsent(double bytes) { return bytes >= 10 * mib && !DorvoLuaUtil::IsWifi(); }

// A negative `res_v` counts as 0, so it leads to the whole package just as an empty cache does.
std::int32_t lastInstalled() { return std::max(DorvoCore::clientVersion->res_v, 0); }

}  // namespace

// What to fetch -------------------------------------------------------------------------------------------------------

void PatchDownloadStep::_startDownLoadPKg() {
    report("_startDownLoadPKg");
    const std::int32_t newest = DorvoCore::patches->MaxVersion;
    if (lastInstalled() >= newest || DorvoCore::noNeedUpdate) return updateStage().scriptCache->cacheLuaZip();
    // With nothing installed and 7 as the newest the name is "0_7". With `res_v` 5 it is "7", the
    // end of the series, and serves only for the size check below.
    const std::string last = (lastInstalled() > 0 ? "" : "0_") + std::to_string(newest);
    // Size 0 means that the list has nothing to offer under this name. A true result says that the
    // steps have begun again with a new list, so this run has to end here.
    if (DorvoCore::patches->getSize(last) == 0 && updateStage().patchList->renewCachedList()) return;
    updateStage().warnOfLittleRoom();
    if (Loading::isFirstInstall) Tolvane::SDKEventManager::AppflyerTrackSelfDefine("update_1");
    lastInstalled() > 0 ? downAllRes() : downNewRes(last);
}

void PatchDownloadStep::downNewRes(const std::string& name) {
    report("downNewRes");
    if (updateStage().getCDN().empty()) return updateStage().showErrorCon2();
    const double size = DorvoCore::patches->getSize(name);
    // Nothing to fetch: the launch goes on as after a finished download instead of stopping.
    if (size == 0) {
        trace("pathces is 00000000000000");
        return onUnzipAllComplete();
    }
    if (!needsConsent(size)) return void(_downNewRes(name));
    report("openDownloadConfirm");
    reportStep(Steps::show_hot_update_dialog);
    openDownloadConfirm(size, {DorvoLang::s12, {this, &PatchDownloadStep::_downNewRes}, name});
}

void PatchDownloadStep::downAllRes() {
    report("downAllRes");
    const std::optional<double> size = sizeOfSeries();
    // By now sizeOfSeries has either shown the error or gone on to the next step, so nothing may
    // follow.
    if (!size) return;
    if (!needsConsent(*size)) return void(_downAllRes({}));
    report("openDownloadConfirm2");
    openDownloadConfirm(*size, {DorvoLang::s12, {this, &PatchDownloadStep::_downAllRes}});
}

// Goes on with the series after each package. It doesn't ask again, because the question named the
// size of all packages still to come.
void PatchDownloadStep::_startDownAllRes() {
    report("_startDownAllRes");
    if (!sizeOfSeries()) return;
    // Set back for each package, so that its first request carries the plain version as its query
    // again.
    downNewRes_total = 0;
    _downAllRes({});
}

/// The bytes that are still to come. None when the series ends here: with the next step, or without a line.
std::optional<double> PatchDownloadStep::sizeOfSeries() {
    const std::int32_t newest = DorvoCore::patches->MaxVersion;
    // A line is needed only when a package is missing; without one an up-to-date cache can still
    // go on.
    if (lastInstalled() < newest && updateStage().getCDN().empty()) {
        updateStage().showErrorCon2();
        return {};
    }
    double sum = 0;
    // Through the list, not through the numbers: a server may name any number as the highest.
    for (const auto& [key, patch] : DorvoCore::patches->dict->entries) {
        const std::optional<std::int32_t> number = text::to<std::int32_t>(key.toText());
        // With `res_v` 5 and 8 as the newest, the sizes of 6, 7 and 8 are added; 5 is there
        // already and a 9 lies beyond the target. Keys that give no number are passed over.
        if (number && *number > lastInstalled() && *number <= newest) sum += DorvoCore::patches->getSize(key.toText());
    }
    if (sum > 0) return sum;
    onUnzipAllComplete();
    return {};
}

void PatchDownloadStep::openDownloadConfirm(double bytes, const Choice& download) {
    // Shown in MiB with at most two decimals: 12345678 bytes are 11.7738 MiB, times 100 and
    // rounded 1177, so 11.77.
    ask(DorvoLang::s5 + text::of(std::nearbyint(bytes / mib * 100) / 100) + DorvoLang::s6, download,
        {DorvoLang::s3, {&updateStage(), &Loading1::quitGame}});
}

bool PatchDownloadStep::_downNewRes(const Value& name) {
    // The name has travelled through the dialog as a general value, so its type is checked before
    // it is used.
    if (!name.isText()) {
        updateStage().showErrorCon2();
        return false;
    }
    report("_downNewRes");
    downNewResBool = true;
    return fetch(name.text());
}

bool PatchDownloadStep::_downAllRes(const Value&) {
    report("_downAllRes");
    downNewResBool = false;
    // The number after the installed one: "6" when `res_v` is 5. Completion notes `lastInstalled()
    // + 1` on the same reckoning, so the two must stay in step.
    return fetch(std::to_string(lastInstalled() + 1));
}

/// False when there is no room for it.
bool PatchDownloadStep::fetch(const std::string& name) {
    if (!DorvoCore::patches) {  // scripts may have taken it away
        updateStage().showErrorCon32();
        return true;
    }
    showLineButton(true);
    downPitchBool = true;
    Loading::setLabelText(DorvoLang::s7 + "...", true);
    renewDownloader(false);
    package_ = name;
    // Must come before the count of starts goes up below, because addressOf chooses the query by
    // that count.
    currdownloadCacheURL = addressOf(name);
    const std::uint32_t size = DorvoCore::patches->getSize(name);
    currdownloadName = name + ".pkg .. " + DorvoMathUtils::toPKGSize(size / 1024);
    if (!updateStage().checkDiskFull(static_cast<std::int32_t>(size / mib))) return false;

    Loading::setLabelText(DorvoLang::s7 + "...(" + currdownloadName + ")", false);
    Loading::setBarValue(0.1f, false);
    reportStep(Steps::start_download_patches);
    Ref<ResTempData> request = packageRequest(updateStage().packageFolder() + "/" + name + ".pkg");
    request->dataStr = name;
    request->crc = DorvoCore::patches->getCRC(name);
    request->needLoadBytes = size;
    if (!downNewResBool) reportFunnel("2", currdownloadCacheURL);
    ++downNewRes_total;
    // Each start clears the time of the last speed report, so the pause of the package before
    // doesn't hold back the first report of this one.
    nLastPatchReportTime = 0;
    GameuiPanel::addReportURL(currdownloadCacheURL);
    CollectionManager::OnPatchDownloadStart(name + ".pkg", currdownloadCacheURL, 1);
    loaderPKG->load(request);
    return true;
}

std::string PatchDownloadStep::addressOf(const std::string& name) {
    if (DorvoCore::isTest2()) return innerAddress(name + ".pkg");
    const Ref<VersionListVO>& remote = DorvoCore::httpVersion;
    const std::string folder = DorvoCore::IsTest() ? "" : "/" + remote->cache_res_url;
    // The first start asks with the version, which caches on the way may answer. Any later one,
    // and every test build, gets a fresh query that they can't have stored.
    const std::string query = DorvoCore::IsTest() || downNewRes_total > 0 ? freshQuery() : remote->res_version;
    return StringUtils::remove2Line(Loading1::https_str() + updateStage().getCDN() + folder + "/" +
                                    updateStage().appVer + "/" + name + ".pkg?" + query);
}

void PatchDownloadStep::moveToChosenLine() {
    // Without a running request there is nothing to redirect; a download that starts later takes
    // the chosen line by itself through addressOf.
    if (!loaderPKG || !loaderPKG->resData() || !isLineButtonShown()) return;
    CollectionManager::OnPatchDownloadSwitchLine(changePKG_CDN());
    // The request has its new address by now, since changePKG_CDN ran for the report above.
    // Resetting first would leave the old one in place.
    loaderPKG->Reset();
}

std::string PatchDownloadStep::changePKG_CDN() {
    report("changePKG_CDN");
    // The request and the field used for reports must name the same address, hence the double
    // assignment. The package stays the same; only the line and the query can change.
    loaderPKG->resData()->url = currdownloadCacheURL = addressOf(package_);
    if (Tolvane::UpdateManager::instan) Tolvane::UpdateManager::instan->RemoteUrl = currdownloadCacheURL;
    reportFunnel("1", currdownloadCacheURL);
    return currdownloadCacheURL;
}

void PatchDownloadStep::onUnzipAllComplete() {
    report("onUnzipAllComplete");
    showLineButton(false);
    stopDownloader();
    reportStep(Steps::download_succ_patches);
    DorvoCore::clientVersion->writeToCacheAfterUpdate(0, false);
    Loading::showBB();
    updateStage().scriptCache->cacheLuaZip();
    if (Loading::isFirstInstall) Tolvane::SDKEventManager::AppflyerTrackSelfDefine("update_2");
}

// What the download tells ---------------------------------------------------------------------------------------------

void PatchDownloadStep::qonLoaderProgress(DorvoEvent& event) {
    const std::int32_t speed = event.data.int32();
    // A negative speed carries no progress, so label, bar and reports stay as they are.
    if (speed < 0) return;
    const std::string sizes = speed > 0 ? "/ " + event.data2.toText() + " / " : "";
    Loading::setLabelText(DorvoLang::s7 + "...(" + currdownloadName + ")  " + sizes + std::to_string(speed) + "k/s",
                          false);
    // Data is flowing again, so a failure dialog that is still open no longer holds true.
    if (speed > 0) closeFailureDialog();
    showShare(event.data3.single());
    report("qonLoaderProgress");
    reportSpeed(event);
}

/// Sizes are in KiB.
void PatchDownloadStep::reportSpeed(DorvoEvent& progress) {
    const std::int32_t total = progress.data5.int32();
    const double now = DorvoTimeUtils::getNowSecond4(), share = progress.data3.single();
    // Without a known total the share can't be turned into KiB. Otherwise at most one report goes
    // out in ten seconds.
    if (total <= 0 || now - nLastPatchReportTime < speedReportPause) return;
    nLastPatchReportTime = now;
    const std::string id = progress.data4.toText();
    // Speed, percent, KiB loaded and KiB in total, rounded down: speed 300 and share 0.256 of
    // 20480 KiB give "300:25:5242:20480".
    const std::string info = progress.data.toText() + ":" + text::of(std::floor(share * 100)) + ":" +
                             text::of(std::floor(share * total)) + ":" + std::to_string(total);
    trace("strPatchId : " + id + ", nPatchSize : " + std::to_string(total) + ", strSpeedInfo : " + info);
    CollectionManager::OnPatchDownloadProgress(id, total, info);
}

void PatchDownloadStep::onStartCheckCrc(DorvoEvent&) {
    CollectionManager::OnPatchCrcValid(currdownloadCacheURL, "start crc valid");
    Loading::setLabelText("正在校驗文件,請稍後...", false);
}

void PatchDownloadStep::qonCrcLoaderProgress(DorvoEvent& event) {
    report("qonCrcLoaderProgress");
    const float share = event.data3.single();
    if (share < 0) return;
    Loading::setLabelText(DorvoLang::s77 + "...(" + currdownloadName + ")  / " + event.data2.toText(), false);
    Loading::setBarValue(share, false);
    if (share > 0) closeFailureDialog();
}

void PatchDownloadStep::qonDownloadComplete(DorvoEvent& event) {
    // The event counts in bytes here, the report in KiB.
    CollectionManager::OnPatchDownloadFinish(url(), event.data5.int64() / 1024, url());
}

void PatchDownloadStep::qonAllComplete(DorvoEvent&) {
    closeFailureDialog();
    report("qonAllComplete");
    // The completion event alone isn't enough: the package must really have come, or it counts as
    // a failed download.
    if (!hasPackageCome()) {
        trace("download pkg qonLoadError2");
        return showErrorCon3();
    }
    CollectionManager::OnPatchInstallSuccess();
    if (downNewResBool) return onUnzipAllComplete();
    // Has to be written before the next round, which reads the installed number again. After
    // package "6" it notes 6, so the series goes on with "7"; without the note it would fetch "6"
    // once more.
    DorvoCore::clientVersion->writeToCacheAfterUpdate(lastInstalled() + 1, false);
    Loading::showBB();
    _startDownAllRes();
}

// Failures ------------------------------------------------------------------------------------------------------------

void PatchDownloadStep::qonLoadError2(DorvoEvent& event) {
    if (!event.data3.isNumber()) {
        trace("download pkg qonLoadError2333");
        return showErrorCon3();
    }
    report("qonLoadError2");
    const std::int32_t code = event.data3.int32();
    CollectionManager::OnPatchDownloadError(StringUtils::getNameByURL(url()), url(), std::to_string(code));
    if (code == fatalCode) return showErrorCon1233();
    if (code == ErrorEnum::error_head_code) {
        trace("download pkg err2222333");
        // The count isn't set back between packages: the first two such failures of a run are
        // retried silently, and from the third on the player sees the dialog.
        if (++error13_total <= silentRetries) {
            closeFailureDialog();
            return void(retry()(Value()));
        }
    } else {
        trace("download pkg err", downNewRes_total, code);
    }
    showErrorCon3();
}

void PatchDownloadStep::showErrorCon3() {
    reportStep(Steps::download_fail_patches);
    // Repeated failures must not stack dialogs; the step is reported all the same.
    if (confirmWin_n5 != closed) return;
    // A cached list may name a wrong size or checksum, so it is replaced before the player is
    // troubled. The patch list step has then taken over, and this download has to stop.
    if (updateStage().patchList->renewCachedList()) {
        showLineButton(false);
        return stopDownloader();
    }
    report("showErrorCon3");
    confirmWin_n5 = tell(reason(DorvoLang::s8), {DorvoLang::s2, {this, &PatchDownloadStep::tryNextLine}});
    reportFunnel("3", currdownloadCacheURL);
}

void PatchDownloadStep::showErrorCon1233() {
    reportStep(Steps::download_fail_patches_1);
    if (confirmWin_n6 != closed) return;
    report("showErrorCon1233");
    // Quitting is the only choice here, unlike in showErrorCon3, which offers another try.
    confirmWin_n6 = tell(reason(DorvoLang::s9), {DorvoLang::s3, {&updateStage(), &Loading1::quitGame}});
}

/// A whole package tries the next line, a series stays where it is.
Callback<bool(const Value&)> PatchDownloadStep::retry() {
    return {this, downNewResBool ? &PatchDownloadStep::try_downNewRes : &PatchDownloadStep::try_qonLoadError};
}

/// The dialog covers the button with which the player would choose another line.
bool PatchDownloadStep::tryNextLine(const Value&) {
    // Only for a series, because try_downNewRes takes the next line itself; doing it for both
    // would skip a line.
    if (!downNewResBool) takeNextLine();
    return retry()(Value());
}

bool PatchDownloadStep::try_downNewRes(const Value&) {
    takeNextLine();
    report("try_downNewRes");
    confirmWin_n5 = closed;
    // 1 and not 0, so that addressOf adds a fresh query and no cache on the way can repeat its
    // earlier answer.
    downNewRes_total = 1;
    _downNewRes(package_);
    return true;
}

bool PatchDownloadStep::try_qonLoadError(const Value&) {
    report("try_qonLoadError");
    confirmWin_n5 = closed;
    downNewRes_total = 1;
    // Begins at the first package not yet noted, so those that have arrived aren't fetched again.
    _downAllRes({});
    return true;
}

void PatchDownloadStep::describe(ClassOf<PatchDownloadStep>& it) { it.extends<DownloadStage>(); }
DORVO_CLASS(PatchDownloadStep);

}  // namespace dorvo
