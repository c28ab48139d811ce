/*
 * Decides how the launch goes on once the SDK is dealt with: to a dialog that leads out of the
 * app, to an expansion stage, or straight to the patch steps. It relies on the packaged and the
 * remote record in DorvoCore, so both have to be read before init() runs. The steps and the
 * expansion stages come back to it for the download line, the free room and the closing dialogs.
 * The line in use is shared state: a static index, plus an address in the remote record that
 * overrides it.
 */
#include "launch/Loading1.h"

#include <algorithm>
#include <optional>

#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "config/PackConfig.h"
#include "engine/log/Secrets.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "launch/Loading.h"
#include "launch/Loading3.h"
#include "launch/expansion/Loading4.h"
#include "launch/expansion/Loading5.h"
#include "launch/update/PatchDownloadStep.h"
#include "launch/update/PatchListStep.h"
#include "launch/update/ScriptCacheStep.h"
#include "launch/update/ServerListStep.h"
#include "resources/EngObjectEnum.h"
#include "sdk/SDK.h"
#include "sdk/StartupContants.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using Steps = Tolvane::StartupContants;

// The first is the limit for the notice, the second is added to what a download needs.
constexpr double littleRoom = 300, spareRoom = 200;  // MiB

// The pack mode has to belong to the running platform: iOS_EXP on Android counts as no expansion,
// and the launch goes straight to the patches.
bool hasExpansion() {
    const PackModeType mode = PackConfig::GetInstance()->n_Pack_Mode;
    return DorvoVer::isInter() && ((ToolUtils::isIphone() && mode == PackModeType::iOS_EXP) ||
                                   (ToolUtils::isAndroid() && mode == PackModeType::Android_EXP));
}

/// In MiB; none where the room isn't looked at.
std::optional<double> freeRoom() {
    // Without a figure checkDiskFull() lets the download go on and warnOfLittleRoom() stays
    // silent, so an unknown room doesn't stop a launch.
    if (!DorvoCore::httpVersion->isOpen(EngObjectEnum::flag_82) || !ToolUtils::isPhone() || !SDK::instance) return {};
    const double free = SDK::instance->freeDiskSpace(false);
    // On iPhone the SDK's figure is divided down from bytes: 524288000 becomes 500. Elsewhere it
    // is multiplied: 1.5 becomes 1536.
    return ToolUtils::isIphone() ? free / 1024 / 1024 : free * 1024;
}

/// The address comes from the network, and the system's opener would also start a local file.
bool isPageOrStore(const std::string& url) {
    const std::string lower = text::toLower(url);
    constexpr std::string_view schemes[] = {"https://", "http://", "market://", "itms-apps://", "itms-services://"};
    return std::ranges::any_of(schemes, [&](std::string_view scheme) { return lower.starts_with(scheme); });
}

}  // namespace

// constinit rules out initialisation at run time, so the reference is already valid for other
// static objects.
constinit Ref<RequestMessageQueue> Loading1::delDictQueue;

Loading1::Loading1()
    : LaunchStage("Loading1"),
      patchList(create<PatchListStep>()),
      download(create<PatchDownloadStep>()),
      scriptCache(create<ScriptCacheStep>()),
      serverList(create<ServerListStep>()) {}
// Defined here because the header only declares the step classes; their definitions are included
// in this file.
Loading1::~Loading1() = default;

// The way in ----------------------------------------------------------------------------------------------------------

void Loading1::init() {
    // Loading3 may start the SDK again after a time-out, so a second answer can lead here. The
    // flag is set in the same step as it is tested.
    if (std::exchange(isStarted_, true)) return;
    // Comes before the dialogs below: a running SDK timer could otherwise put its retry question
    // over them.
    loading().ld3->stopWaitingForSDK();
    report("init");
    reportStep(Steps::check_app_is_need_update);
    moveBar(0.4f, 2);
    // Taken from the packaged record, not the cached one. An empty version would make
    // packageFolder() end in "/update/", with no folder of its own for this app.
    appVer = DorvoCore::packclientVersion->APPVERSION;
    if (appVer.empty()) {
        LogError("appVer is null");
        return showErrorCon2();
    }
    // Stops here: both buttons of this dialog end in World::quit(), so no patches are loaded for
    // an app that is too old.
    if (mustUpdateApp()) {
        reportStep(Steps::show_fore_update_dialog);
        return confirmNewVerion();
    }
    if (!hasExpansion())
        loadPatches(false);
    else if (PackConfig::GetInstance()->isTwoExp)
        loading().ld5->init();
    else
        loading().ld4->init();
}

// Versions that can't be compared count as recent enough, so the launch goes on to the patches
// instead of the store dialog.
bool Loading1::mustUpdateApp() const {
    if (DorvoCore::httpVersion->update_type != "1" || DorvoCore::noNeedUpdate) return false;
    try {
        return DorvoCore::clientVersion->check_app_version(DorvoCore::httpVersion.get(), false);
    } catch (const Error& error) {
        LogError("the app versions can't be compared", error.what());
        return false;
    }
}

void Loading1::confirmNewVerion() {
    // The handle is set back to closed by both button actions; until then a second call adds no
    // second dialog.
    if (confirmWin_n != closed) return;
    report("confirmNewVerion");
    confirmWin_n =
        ask(DorvoLang::s11 + "," + DorvoCore::httpVersion->app_version,
            {DorvoLang::s12, {this, &Loading1::haveBigVersion}}, {DorvoLang::s3, {this, &Loading1::quitGame}});
}

bool Loading1::haveBigVersion(const Value&) {
    report("haveBigVersion");
    confirmWin_n = closed;
    const std::string& url = DorvoCore::httpVersion->app_download_url;
    if (isPageOrStore(url))
        ToolUtils::openURL(url);
    else
        LogError("app_download_url is no page and no store", secrets::address(url));
    // Reached with a refused address too: the old app mustn't go on to the patches.
    World::quit();
    return true;
}

void Loading1::loadPatches(bool fromPkg) {
    Loading4::bIsLoadingExp = Loading5::bIsLoadingExp = false;
    report("loadPatches");
    if (fromPkg) moveBar(0.4f, 0);
    // Forgets the index of an earlier run. getCDN() sets it to 0 when the remote record has no
    // address for the current value.
    cdn_index = -1;
    serverList->attempt([this] { serverList->loadServerList(); });
    patchList->loadPatches2();
}

void Loading1::afterPKg_CRC(std::int32_t result) {
    // The answer comes through a static method and may arrive when the launch is gone, so both
    // pointers are tested before updateStage() is used.
    if (!Loading::Instance() || !Loading::Instance()->ld1) return;
    PatchListStep& patchList = *updateStage().patchList;
    patchList.attempt([&] { patchList.afterPKg_CRC(result); });
}

// Lines and places ----------------------------------------------------------------------------------------------------

std::string Loading1::getCDN() {
    report("getCDN");
    const Ref<VersionListVO>& remote = DorvoCore::httpVersion;
    // A line chosen by hand wins, and the index stays as it is.
    if (!remote->setCDN_url.empty()) return remote->setCDN_url;
    if (remote->getCDN(cdn_index).empty()) cdn_index = 0;
    trace("Loading1.getCDN cdn_index : ", cdn_index);
    return remote->getCDN(cdn_index);
}

void Loading1::forceChangeDomain() {
    const Ref<VersionListVO>& remote = DorvoCore::httpVersion;
    // With two lines the index goes from 1 to 2, finds nothing and returns to 0. From -1 the first
    // step also gives 0.
    if (remote->getCDN(++cdn_index).empty()) cdn_index = 0;
    // From here on getCDN() returns this address and no longer looks at the index, unless the
    // address is empty.
    remote->setCDN_url = remote->getCDN(cdn_index);
    trace("Loading1.forceChangeDomain cdn_index : ", cdn_index, ", url : ", remote->setCDN_url);
}

void Loading1::changeDomain() {
    report("changeDomain");
    download->moveToChosenLine();
}

std::string Loading1::https_str() {
    return text::to<std::int32_t>(DorvoCore::httpVersion->open_https) == 1 ? "https://" : "http://";
}

// lacksLastPackage() in Loading3 builds the same path by itself; change both together.
std::string Loading1::packageFolder() const { return DorvoServices::cacheFold + "/update/" + appVer; }

// Room ----------------------------------------------------------------------------------------------------------------

bool Loading1::checkDiskFull(std::int32_t needm) {
    trace("checkDiskFull", needm);
    const std::optional<double> room = freeRoom();
    // For needm = 100 a room of 300 MiB is refused and 301 is enough.
    if (!room || *room > needm + spareRoom) return true;
    showFullDisk();
    return false;
}

void Loading1::showFullDisk() { tell(DorvoLang::s311, {"", {this, &Loading1::_showfulldisk_call}}); }

void Loading1::warnOfLittleRoom() {
    // Set before the room is measured, so a call that gets no figure uses up the one chance too.
    if (std::exchange(hasLookedAtRoom_, true)) return;
    if (std::optional<double> room = freeRoom(); room && *room <= littleRoom) showFreeDisk();
}

void Loading1::showFreeDisk() { tell(DorvoLang::s31, {}); }

bool Loading1::_showfulldisk_call(const Value&) {
    report("_showfulldisk_call");
    World::quit();
    return true;
}

// Dead ends -----------------------------------------------------------------------------------------------------------

void Loading1::showErrorCon2() {
    if (confirmWin_n3 != closed) return;
    report("showErrorCon2");
    confirmWin_n3 = tell(reason(DorvoLang::s10), {DorvoLang::s3, {this, &Loading1::quitGame2}});
}

void Loading1::showErrorCon32() {
    if (confirmWin_n4 != closed) return;
    report("showErrorCon32");
    confirmWin_n4 = tell(reason(DorvoLang::s15), {DorvoLang::s16, {this, &Loading1::quitGame2}});
}

bool Loading1::quitGame(const Value&) {
    report("quitGame");
    // Leaves the cache alone, unlike quitGame2().
    confirmWin_n = confirmWin_n3 = closed;
    World::quit();
    return true;
}

bool Loading1::quitGame2(const Value&) {
    report("quitGame2");
    confirmWin_n4 = closed;
    // Emptied before quitting, so that the next launch doesn't meet the same damaged packages.
    Loading::removeAllCache();
    World::quit();
    return true;
}

void Loading1::describe(ClassOf<Loading1>& it) {
    it.extends<LaunchStage>();
    it.holds(&Loading1::patchList, &Loading1::download, &Loading1::scriptCache, &Loading1::serverList);
    it.variable("delDictQueue", &Loading1::delDictQueue);
}
DORVO_CLASS(Loading1);

}  // namespace dorvo
