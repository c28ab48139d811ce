/*
 * Brings the expansion's packages onto the phone and then returns control to the update stage. If
 * a file is missing, the path runs through an optional question to the player, one download for
 * each package, and the events of the downloader; after the last package, the files are parsed and
 * the patches follow. currdownloadName says which package is in hand, and addresses, checksums and
 * labels depend on it, so it has to be set before a step begins. Failures end in one of two
 * dialogs, one to try again and one to quit, whose numbers also prevent a second copy.
 */
#include "launch/expansion/Loading_base.h"

#include <algorithm>
#include <cmath>
#include <ctime>

#include "base/DorvoIO.h"
#include "base/ErrorEnum.h"
#include "base/StringUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "config/Services.h"
#include "core/DorvoEventEnum.h"
#include "core/Task.h"
#include "engine/data/Checksum.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "launch/Loading.h"
#include "launch/UILoading.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResTempData.h"
#include "sdk/CollectionManager.h"
#include "sdk/SDKEventManager.h"
#include "sdk/StartupContants.h"
#include "services/DorvoLuaIO.h"
#include "update/UpdateVerControl.h"
#include "update/VersionListVO.h"
#include "update/download/DorvoLoadPKGManager.h"

namespace dorvo {
namespace {

using Steps = Tolvane::StartupContants;
using Tolvane::CollectionManager;

constexpr std::int32_t writeFailed = 1, segmentDamaged = 4;  // errors of the segmented downloader
constexpr double speedReportPause = 60, labelPause = 1;      // seconds
constexpr double longestStandstill = 30;                     // seconds
// Blocks of 5 MiB, five to a frame: up to 25 MiB are read between two pauses.
constexpr std::int64_t checkedBlock = 5 << 20, blocksPerFrame = 5;

std::string allVersionsFolder() { return DorvoServices::cacheFold + "/exp"; }
// Each app version has its own folder, so a package of another version is never taken for the
// current one.
std::string versionFolder() { return allVersionsFolder() + "/" + DorvoCore::packclientVersion->APPVERSION; }

// The ticks are already local time, and gmtime_r splits them without shifting the zone again, so
// the stamp reads as local time. strftime answers the number of characters written, which becomes
// the string's length; the fourteen digits fit easily.
std::string localStamp() {
    const std::time_t seconds = (Clock::localTicks() - Clock::ticksIn1970) / Clock::ticksPerSecond;
    std::tm parts{};
    char stamp[32];
    return {stamp, std::strftime(stamp, sizeof stamp, "%Y%m%d%H%M%S", gmtime_r(&seconds, &parts))};
}

// Empty if the downloader gave no number. Above an hour only a fixed phrase is shown; 75 seconds
// become 1 minute and 15 seconds, and 45 leave the minutes out. Exactly 3600 still counts as 60
// minutes and 0 seconds.
std::string timeLeft(const Value& seconds) {
    if (!seconds.isNumber()) return "";
    const std::int64_t left = seconds.int64();
    if (left > 3600) return DorvoLang::s703 + DorvoLang::s700;
    const std::string minutes = left < 60 ? "" : std::to_string(left / 60) + DorvoLang::s701;
    return DorvoLang::s703 + minutes + std::to_string(left % 60) + DorvoLang::s702;
}

std::string percent(float share) { return std::to_string(static_cast<std::int32_t>(share * 100)); }

}  // namespace

Loading_base::Loading_base(const char* sign) : DownloadStage(sign) {}
Loading_base::~Loading_base() = default;

// A size that can't be read as a number counts as 0.
double Loading_base::Package::mib() const { return text::to<double>(kib).value_or(0) / 1024; }

std::string Loading_base::getLocalPath(const std::string& name) { return versionFolder() + "/" + name; }

void Loading_base::deleteAllVersions() {
    if (!DorvoServices::cacheFold.empty()) Loading::deleteCached(allVersionsFolder());  // else one at the root
}

Loading_base::Package Loading_base::current() const {
    const std::vector<Package> all = packages();
    auto found = std::ranges::find(all, currdownloadName, &Package::name);
    // Before a package has been named the first one stands in, so packages() must never be empty.
    return found == all.end() ? all.front() : *found;
}

// What is there -------------------------------------------------------------------------------------------------------

void Loading_base::start_checkCrc() {
    report("start_checkCrc");
    Loading1::cdn_index = -1;
    for (const Package& package : packages()) {
        currdownloadName = package.name;
        // The first missing file ends the search, and currdownloadName stays on it. That is how
        // the download knows where to begin; packages after it are reached from qonAllComplete.
        if (!Files::isFile(getLocalPath(package.name))) return endCheck1();
    }
    if (!loadEndBool) Loading::setBarValue(0.1f, false);
    Loading::setLabelText(DorvoLang::s204, true);
    reportStep(Steps::expPkg_crc_suc);
    setTimeout({this, &Loading_base::later_endCheck2}, 0.1f, getReportSign());
}

void Loading_base::endCheck1() {
    report("endCheck1");
    stopCheck();
    downNewRes();
}

// The good outcome, as endCheck1 is the one that needs a download. From here loadEndBool turns a
// late change of line or a late retry into nothing.
void Loading_base::endCheck2() {
    report("endCheck2");
    loadEndBool = true;
    stopCheck();
    handBack();
}

void Loading_base::handBack() {
    showLineButton(false);
    DorvoCore::clientVersion->writeToCacheAfterUpdate4();
    for (const Package& package : packages())  // a package comes in one piece or in segments, as the server wants it
        for (const char* unfinished : {".tmp", ".seg"}) Loading::deleteCached(getLocalPath(package.name) + unfinished);
    // A package that can't be read must not reach loadPatches. The player gets the quit dialog
    // instead, and quitting deletes the expansion, so the next start fetches it again.
    try {
        parserAllPath();
    } catch (const Error& error) {
        LogError("the expansion can't be read", error.what());
        return showErrorCon1233();
    }
    updateStage().loadPatches(true);
}

void Loading_base::parse(const std::string& name, bool mayBringScripts) {
    const std::int32_t result = UpdateVerControl::parserPath(getLocalPath(name), mayBringScripts, false, false);
    // As an exception the bad result also ends a loop over several packages at the first one that
    // fails.
    if (result == UpdateVerControl::badIndex) throw FormatError(name + " has no sound index");
}

void Loading_base::CheckCrc(const std::string& path) {
    // An earlier check is stopped first, so `task` stands for the only one that runs.
    stopCheck();
    task = create<Task>(check(Ref<Loading_base>(this), path), true);
}

void Loading_base::stopCheck() {
    // The member is emptied before Stop is called, so a call that comes back here finds nothing
    // left to stop.
    if (task) std::exchange(task, nullptr)->Stop();
}

// Reads the file in blocks over several frames and ends in endCheck2 if the checksum fits, or in
// endCheck1 if not. Both parameters are values because the coroutine outlives the call that made
// it; a reference to the caller's path could dangle after the first pause.
Routine Loading_base::check(Ref<Loading_base> self, std::string path) {
    trace("XCurlDownloade CheckCrc start");
    if (!Files::isFile(path)) co_return;
    std::uint32_t crc = 0;
    {
        File file(path, File::Mode::read);
        const std::int64_t size = file.size();
        Ref<DorvoEvent> progress = create<DorvoEvent>(DorvoEventEnum::onCheckCrcProgressEvent);
        for (std::int64_t done = 0, blocks = 1; done < size; ++blocks) {
            // The last block is shorter: 12 MiB are read as 5, 5 and 2.
            const std::int64_t count = std::min(checkedBlock, size - done);
            // Each block continues from the checksum so far, so the result is that of the whole
            // file.
            crc = checksum::crc32(file, count, crc);
            done += count;
            // After 5 of 12 MiB this is 42, told as "42%" and as 0.42. An empty file never enters
            // the loop, so nothing is divided by 0.
            const double hundredths = std::nearbyint(100.0 * done / size);
            progress->data2 = text::of(hundredths) + "%";
            progress->data3 = static_cast<float>(hundredths / 100);
            self->qonCrcLoaderProgress(*progress);
            if (blocks % blocksPerFrame != 0) continue;
            // Without this pause the screen would stand still until the whole file was read.
            co_await nextFrame();
        }
    }
    trace("XCurlDownloade CheckCrc end");
    // The checksums are compared as text, so the expected one has to be a plain decimal number
    // without leading zeros.
    const std::string crcInMease = std::to_string(crc), expected = self->current().crc;
    if (crcInMease == expected) {
        reportStep(Steps::expPkg_crc_suc);
        // This stops the very task that runs the coroutine, so nothing but the return may follow.
        self->endCheck2();
        co_return;
    }
    reportStep(Steps::expPkg_crc_error);
    trace("5>>loading4>>", path, crcInMease, expected);
    // The block above has closed the file by now. It has to go before the download starts, or its
    // mere presence would satisfy start_checkCrc next time.
    DorvoIO::DeleteFile(path);
    self->endCheck1();
}

// The download --------------------------------------------------------------------------------------------------------

void Loading_base::downNewRes() {
    report("downNewRes");
    // Without a line no address can be built, so the update stage shows its own error.
    if (updateStage().getCDN().empty())
        updateStage().showErrorCon2();
    else
        openDownloadConfirm();
}

void Loading_base::openDownloadConfirm() {
    report("openDownloadConfirm");
    // If this version has no folder yet, whatever lies beside it belongs to other versions and is
    // removed before the new download takes its space.
    if (!Files::isFolder(versionFolder())) deleteAllVersions();
    // The server decides with this flag whether the player is asked; otherwise the download starts
    // at once.
    if (!DorvoCore::httpVersion->isOpen(EngObjectEnum::flag_101)) return void(_downNewRes({}));
    ask(DorvoLang::s5 + text::of(totalSize()) + DorvoLang::s6, {DorvoLang::s39, {this, &Loading_base::_downNewRes}},
        {DorvoLang::s21, {&updateStage(), &Loading1::quitGame}});
}

// Starts the package in hand from the beginning of the procedure. The question, a retry, a change
// of line and the step to the next package all come through here. The answer is false only when
// the disk has no room.
bool Loading_base::_downNewRes(const Value&) {
    report("_downNewRes1");
    // qonAllComplete has set this before it moves on to the second package. Left true, it would
    // make changeDomain and the retry button do nothing during that download.
    loadEndBool = false;
    const Package package = current();
    if (!updateStage().checkDiskFull(static_cast<std::int32_t>(package.mib()))) {
        report("_downNewRes2");
        return false;
    }
    Loading::setLabelText(DorvoLang::s7 + "...(" + package.name + ")", false);
    moveBar(0.1f, 0);
    showLineButton(true);
    // This also sets currdownloadCacheURL, which the test below and the reports rely on, so it has
    // to come before them.
    std::vector<std::string> urls = updateCurrDownloadExpUrl();
    if (currdownloadCacheURL.empty())
        log::error("wrong PackConfig: only an inner test build (is_Inner, Inner_URL) has an address for " +
                   package.name);
    CollectionManager::OnPatchDownloadStart(package.name, currdownloadCacheURL, 2);
    renewDownloader(DorvoLoadPKGManager::userCURL);

    Ref<ResTempData> request = packageRequest(getLocalPath(package.name));
    request->urls = std::move(urls);
    request->crc = package.crc;
    if (package.crcs) request->crcs = *package.crcs;
    // The request holds 32 bits, so a package has to be smaller than 4 GiB.
    request->needLoadBytes = static_cast<std::uint32_t>(package.bytes);
    request->isEXP = true;
    trace("downNewRes", downNewRes_total, currdownloadCacheURL);
    reportStep(Steps::expPkg_start_load);
    reportFunnel("2", currdownloadCacheURL);
    Tolvane::SDKEventManager::AppflyerTrackSelfDefine("update_exp_start");
    report("_downNewRes3");
    // Has to come right before the load, so that speed and standstill are measured from this
    // attempt.
    resetPkgDown();
    ++downNewRes_total;
    loaderPKG->load(request);
    return true;
}

void Loading_base::resetPkgDown() {
    // Otherwise the time spent in a dialog would count as standstill, and the first event without
    // speed could raise the next one.
    movedAt_ = Clock::realTime();
    nLastPatchReportTime = 0;
    pkgSizeDelta = 0;
}

/// Answers the package's address on every line.
std::vector<std::string> Loading_base::updateCurrDownloadExpUrl() {
    auto addressOn = [&](const std::string& line) {
        // Joins the line, the resource folder, the app version and the package name. The stamp at
        // the end changes every second, so a cache that goes by the full address won't answer with
        // an earlier copy.
        return Loading1::https_str() + line + "/" + DorvoCore::httpVersion->cache_res_url + "/" +
               DorvoCore::packclientVersion->APPVERSION + "/" + currdownloadName + "?v=" + localStamp();
    };
    std::vector<std::string> urls = DorvoCore::httpVersion->getAllCDN();
    if (!DorvoCore::IsTest()) {
        currdownloadCacheURL = addressOn(updateStage().getCDN());
        for (std::string& url : urls) url = addressOn(url);
    }
    // The inner address replaces the one built above, so this has to come second.
    if (DorvoCore::isTest2()) currdownloadCacheURL = innerAddress(currdownloadName);
    currdownloadCacheURL = StringUtils::remove2Line(currdownloadCacheURL);
    return urls;
}

void Loading_base::changeDomain() {
    report("changeDomain");
    // There is something to switch only while a package is downloading and the line button is
    // shown.
    if (!loaderPKG || loadEndBool || !isLineButtonShown()) return;
    CollectionManager::OnPatchDownloadSwitchLine(changePKG_CDN());
    // Restarts the package, because the addresses are built anew from the line just taken.
    _downNewRes({});
}

// What the download tells ---------------------------------------------------------------------------------------------

std::optional<std::string> Loading_base::progressLabel(const std::string& region, const std::string& name,
                                                       const DorvoEvent& progress) {
    // The event carries the speed in `data`, the share from 0 to 1 in `data3`, the total in KiB in
    // `data5` and the seconds left in `data6`.
    const std::int32_t speed = progress.data.int32();
    const std::string left = timeLeft(progress.data6), done = percent(progress.data3.single()) + "%";
    // With no time to tell there is no label at all, and the caller leaves the old text standing.
    if (region == "KVRT_ja_jp") return left.empty() ? std::nullopt : std::optional(DorvoLang::s7 + "...   " + left);
    if (region == "KVRT_vn_vn" || region == "KVRT_th_th")
        return DorvoLang::s7 + "...(" + text::of(std::nearbyint(progress.data5.int32() / 1024.0)) + "MB)  / " +
               std::to_string(speed) + " k/s/ " + left;
    const std::string what = DorvoLang::s7 + "...(" + name + ")  ";
    if (region == "KVRT_kr_kr") return what + "/ " + done + " / " + std::to_string(speed) + "k/s";
    // Below 1 the speed gives no useful time left, so only the percentage is shown.
    return speed < 1 ? what + done : what + "/ " + done + " / " + left;
}

void Loading_base::qonLoaderProgress(DorvoEvent& event) {
    const std::int32_t speed = event.data.int32();
    // A negative speed drops the whole event: label, bar, standstill and report stay as they were.
    if (speed < 0) return;
    const std::string region = DorvoVer::code_name();
    // Only this one region is held to a new label about once a second; 0 lets the first one
    // through. Elsewhere each event may write its label.
    const bool isDue = region != "KVRT_ja_jp" || preFreshTime == 0 || Clock::realTime() - preFreshTime > labelPause;
    if (std::optional<std::string> label = progressLabel(region, currdownloadName, event); label && isDue) {
        Loading::setLabelText(*label, false);
        preFreshTime = Clock::realTime();
    }
    watchSpeed(speed);
    showProgress(event.data3.single());
    reportSpeed(event);
}

void Loading_base::showProgress(float share) {
    showShare(share);
    if (Ref<UILoading> screen = UILoading::shown()) screen->playBGSound();
}

/// A segmented download never gives up. When it stands still the player is told, while it goes on trying.
void Loading_base::watchSpeed(std::int32_t speed) {
    if (speed > 0) {
        movedAt_ = Clock::realTime();
        // Once bytes arrive the trouble is over, so a dialog that reported it disappears without a
        // click.
        closeDialogs();
    } else if (Clock::realTime() - movedAt_ > longestStandstill && confirmWin_n6 == closed) {
        // Reached on each event while nothing moves, but showErrorCon3 doesn't open a second
        // dialog. The test above keeps it from appearing over the quit dialog.
        showErrorCon3(url());
    }
}

/// Sizes are in KiB.
void Loading_base::reportSpeed(const DorvoEvent& progress) {
    const std::int32_t total = progress.data5.int32(), done = progress.data7.int32();
    // Added up before the early return, so that the events between two reports count as well.
    pkgSizeDelta += std::max(progress.data8.int32(), 0);
    if (done <= 0 || total <= 0 || Clock::realTime() - nLastPatchReportTime < speedReportPause) return;
    nLastPatchReportTime = Clock::realTime();
    const std::string id = progress.data4.toText();
    // 6000 KiB gathered over the pause, a share of 0.25 and 5000 of 20000 KiB give
    // "100:25:5000:20000". The exchange empties the sum for the next report.
    const std::string info = text::of(std::nearbyint(std::exchange(pkgSizeDelta, 0) / speedReportPause)) + ":" +
                             percent(progress.data3.single()) + ":" + std::to_string(done) + ":" +
                             std::to_string(total);
    trace("strPatchId : " + id + ", nPatchSize : " + std::to_string(total) + ", strSpeedInfo : " + info);
    CollectionManager::OnPatchDownloadProgress(id, total, info);
    reportStep(Steps::expPkg_load_progress, progress.data2.toText());
    reportAs("Loading4.qonLoaderProgress", info);
}

void Loading_base::onStartCheckCrc(DorvoEvent&) { Loading::setLabelText(DorvoLang::s203, false); }

void Loading_base::qonCrcLoaderProgress(DorvoEvent& event) {
    reportAs("Loading4.qonCrcLoaderProgress");
    // Written as a negation so that NaN is refused too; `< 0` would let it pass.
    if (!event.data3.isNumber() || !(event.data3.single() >= 0)) return;
    Loading::setLabelText(DorvoLang::s77 + "(" + currdownloadName + ")  / " + event.data2.toText(), false);
    showProgress(event.data3.single());
    closeDialogs();
}

// Only reports. The next step waits for qonAllComplete.
void Loading_base::qonDownloadComplete(DorvoEvent& event) {
    CollectionManager::OnPatchDownloadFinish(url(), event.data5.int64() / 1024, url());
    reportStep(Steps::expPkg_load_complete);
}

void Loading_base::qonAllComplete(DorvoEvent&) {
    report("qonAllComplete");
    if (!hasPackageCome()) return showErrorCon3("file down size not correct", getReportSign());
    loadEndBool = true;
    closeDialogs();
    const std::vector<Package> all = packages();
    // After "main.pkg" this finds "patch.pkg"; after the last package it reaches the end and the
    // code below finishes. currdownloadName must be one of the names in packages() here.
    if (auto next = std::ranges::find(all, currdownloadName, &Package::name) + 1; next < all.end()) {
        currdownloadName = next->name;
        return void(_downNewRes({}));
    }
    Tolvane::SDKEventManager::AppflyerTrackSelfDefine("update_exp_end");
    DorvoLuaIO::gameStartReport(Steps::expPkg_crc_suc);
    CollectionManager::OnPatchInstallSuccess();
    handBack();
}

// Failures ------------------------------------------------------------------------------------------------------------

void Loading_base::qonLoadError2(DorvoEvent& event) {
    report("qonLoadError2");
    if (!event.data3.isNumber()) {
        trace("download pkg qonLoadError2");
        reportStep(Steps::download_fail_patches_2);
        return showErrorCon3(url());
    }
    const std::int32_t code = event.data3.int32();
    // Trying again won't help if the phone can't store the file, so the player is only offered to
    // quit.
    if (code == writeFailed || code == ErrorEnum::error_fullDisk_code) {
        trace("qonLoadError2 error2 ", code);
        reportStep(Steps::download_fail_patches_1);
        return showErrorCon1233();
    }
    if (event.data2.isNumber() && event.data2.int64() == ErrorEnum::error_noFind_code)
        trace("download pkg error_noFind_code");
    if (code == ErrorEnum::error_head_code) {
        trace("download pkg error_head_code");
        // If loadError2 answers true, the failure counts as dealt with and no dialog follows.
        if (loadError2()) return;
    }
    if (code > 0) {
        trace("download pkg err", code);
        reportStep(Steps::download_fail_patches);
    }
    const bool isDamaged = code == segmentDamaged || code == ErrorEnum::error_crc_code;
    if (isDamaged) {
        trace("download pkg error_crc_code");
        DorvoIO::DeleteFile(Services::clientUpdatePackURL);
    }
    const bool triesByItself = loaderPKG->pkgCURL && loaderPKG->isDownloading();
    // A segmented download that is still running recovers by itself, and watchSpeed tells the
    // player if it stands still. A dialog is needed only for damaged data or a download that has
    // ended.
    if (isDamaged || !triesByItself) showErrorCon3(url());
}

void Loading_base::showErrorCon3(const std::string& url, const std::string& sign) {
    if (confirmWin_n5 != closed) return;
    reportAs(sign + ".showErrorCon3");
    confirmWin_n5 = tell(reason(DorvoLang::s8), {DorvoLang::s2, {this, &Loading_base::try_downNewRes}});
    trace(sign + ".showErrorCon3 confirmWin_n5 : ", confirmWin_n5);
    reportFunnel("3", url);
}

// For failures that another attempt can't mend. Its only button leads to quitGame.
void Loading_base::showErrorCon1233() {
    if (confirmWin_n6 != closed) return;
    reportAs("Loading1.showErrorCon1233");
    confirmWin_n6 = tell(reason(DorvoLang::s9), {DorvoLang::s3, {this, &Loading_base::quitGame}});
}

void Loading_base::closeDialogs() {
    close(confirmWin_n5);
    close(confirmWin_n6);
}

bool Loading_base::try_downNewRes(const Value&) {
    // Reset first, so that showErrorCon3 can open a new dialog if this attempt fails as well.
    confirmWin_n5 = closed;
    // The download may have finished while the dialog was open; then there is nothing to repeat.
    if (loadEndBool) return true;
    CollectionManager::OnPatchDownloadRetry();
    // Has to come before _downNewRes, which builds its addresses from the line in use.
    takeNextLine();
    reportAs("Loading5.try_downNewRes");
    close(confirmWin_n6);
    downNewRes_total = 1;
    _downNewRes({});
    return true;
}

bool Loading_base::quitGame(const Value&) {
    trace("Loading4.quitGame");
    // The downloader is stopped before the folder goes, or it could still be writing there. With
    // the files gone, the next start finds them missing and downloads them again.
    stopDownloader();
    deleteAllVersions();
    reportAs("Loading4.quitGame");
    confirmWin_n5 = confirmWin_n6 = closed;
    World::quit();
    return true;
}

void Loading_base::describe(ClassOf<Loading_base>& it) {
    it.extends<DownloadStage>();
    it.holds(&Loading_base::task);
}
DORVO_CLASS(Loading_base);

}  // namespace dorvo
