/*
 * Takes the app from its first frame to the loading of the scene "main". `onStart` goes on at once
 * or, on Android, may first wait for the SDK's answer about permissions; both ways meet in
 * `StartAppAfterCheckPermissions`. On Android, builds with expansion files then have them checked,
 * and the progress lines come in through `reflashObbDownProgress` until a finished one leads to
 * `StartScene`; otherwise `StartScene` follows directly. `onUpdate` watches for silence during
 * that check and keeps the picture fitted to the screen. An answer can come late or twice, so
 * one-way flags guard the steps that mustn't run again.
 */
#include "launch/GameLoading.h"

#include "app/ShakePhone.h"
#include "base/DorvoIO.h"
#include "base/GameSaveData.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "config/PackConfig.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Scenes.h"
#include "engine/files/Files.h"
#include "engine/object/Collections.h"
#include "engine/platform/Application.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "launch/ObbDownloadPopup.h"
#include "sdk/GameReport.h"
#include "sdk/SDK.h"
#include "sdk/SDKEventManager.h"
#include "ui/widgets/controls/DorvoProgressBar.h"
#include "update/UpdateVerControl.h"

namespace dorvo {
namespace {

using Tolvane::SDKEventManager;

constexpr std::int32_t designWidth = 640, designHeight = 1136;
constexpr std::int32_t linesPerReport = 6;
constexpr double longestSilence = 30;  // seconds

/// The pop-up is drawn first, so that nothing is black in between.
Routine closeSplashSoon() {
    co_await nextFrame();
    SDKEventManager::CloseSplash();
}

// Runs before "main" is loaded, so that the package is already open when that scene comes up. A
// missing file is no error: `resshared` then just stays as it was.
void openSharedScenePackage() {
    if (!ToolUtils::isWinPlayer() || DorvoCore::forcePC()) return;
    const std::string path = DorvoServices::getPhoneUrl(DorvoServices::getGamePathURL() +
                                                        "/res/bundle/scene/sceneasset." + StringUtils::bundleExtension);
    if (Files::isFile(path)) GameLoading::resshared = AssetPackage::open(path);
}

}  // namespace

// `constinit` makes the compiler refuse an initialiser that would have to run at start-up, so
// these are valid before any other static's constructor could touch them. The dictionary itself is
// only made on first use.
constinit Ref<GameLoading> GameLoading::instance;
constinit Ref<ShakePhone> GameLoading::shake;
constinit Ref<AssetPackage> GameLoading::resshared;
constinit Ref<SceneObject> GameLoading::dengluAB;
constinit FirstUse<Dictionary> GameLoading::pic_caches{+[] { return create<Dictionary>(); }};

GameLoading::GameLoading() = default;
GameLoading::~GameLoading() = default;

// The first component takes `instance`. A second one logs and returns before it makes another SDK
// object, and `onStart` then ignores it too.
void GameLoading::onCreated() {
    Application::setTargetFrameRate(30);
    isUseOBB = PackConfig::GetInstance()->isOBB();
    if (instance) return DorvoDebug::LogError("instance not is null222");
    instance = Ref<GameLoading>(this);
    DorvoDebug::isEditor = Platform::isEditor();
    SceneObject::make("sdk")->add<SDK>();
    // The pop-up is optional. Without it `downUI` stays empty, which is why each use of it is
    // checked.
    if (Ref<Transform> popup = transform().find("obbdownloadPopWin")) {
        downUI = Ref<ObbDownloadPopup>(popup->sceneObject().get<ObbDownloadPopup>());
        popup->sceneObject().setActive(false);
    }
}

void GameLoading::onDestroyed() {
    // Only the holder of the slot empties it: when a rejected second component is destroyed, the
    // first stays registered.
    if (instance.behind() == this) instance = nullptr;
}

void GameLoading::onStart() {
    if (instance.get() != this) return;
    initScreen();  // already now: the store's pop-up must fit a narrow screen too
    DorvoVer::pfcode = SDK::instance->GetChannelCode();
    DorvoDebug::Log("pfcode", DorvoVer::pfcode);
    if (ToolUtils::isAndroid()) {
        SDKEventManager::SetObbCount(2);
        const std::string missing = SDKEventManager::HasRequisiteSelfPermissions();
        DorvoDebug::Log("HasRequisiteSelfPermissions", missing);
        // The player may read the system's question for as long as they like, so this wait has no limit. But an SDK
        // that says nothing wouldn't answer either: the main scene has the dialog for that.
        if (missing != "0" && !missing.empty()) return SDKEventManager::doCheckRequisitePermissions();
    }
    StartAppAfterCheckPermissions();
}

void GameLoading::CheckRequisitePermissionsSuccHandler(const std::string& strResult) {
    DorvoDebug::Log("CheckRequisitePermissionsSuccHandler", strResult);
    StartAppAfterCheckPermissions();
}

void GameLoading::CheckRequisitePermissionsFailHandler() { World::quit(); }

// Reached from `onStart` and from the SDK's success answer. The flag lets only the first call
// through, so a repeated answer can't start a second check.
void GameLoading::StartAppAfterCheckPermissions() {
    if (std::exchange(StartAppAfterCheckPermissionsed, true)) return;
    if (ToolUtils::isAndroid() && isUseOBB) {
        DorvoLang::Init();        // for the pop-up
        GameSaveData::parser1();  // the reports of this step save it
        // Set before the check is asked for: if the native side answered inside that call, a later
        // assignment would undo what the answer did to the timer.
        obbHeardAt_ = Clock::realTime();
        SDKEventManager::DoCheckObb();
    } else {
        StartScene();
    }
    // Fits the screen right now instead of at the next update. `letterbox_` is there already,
    // because `onStart` has called `initScreen`.
    onUpdate();
}

// The store's expansion files -----------------------------------------------------------------------------------------

void GameLoading::reflashObbDownProgress(const std::string& line) {
    if (!isUseOBB || obbloadendbool) return;
    DorvoDebug::Log("reflashObbDownProgress -- " + line);
    const ObbDownloadPopup::Progress progress(line);
    if (downUI) downUI->present(progress);
    closeSplashBehindPopup();
    // Stops the silence timer for every line, and only an unfinished percentage starts it again
    // below. After a failure it stays off, since the next move is then the player's.
    obbHeardAt_.reset();
    if (progress.isFailure()) return;
    if (progress.percent < 100) {
        obbHeardAt_ = Clock::realTime();
        return reportObbProgress(progress.percentText, progress.speed);
    }

    GameReport::gameReportData("3");
    if (downUI) downUI->sceneObject().setActive(false);
    DorvoDebug::Log("obb load end");
    // `obbloadendbool` is still false on this way out, so the lines of the repeated check are let
    // in again. Without a pop-up there is no way to offer that check, and the launch goes on even
    // if a file couldn't be read.
    if (!parserOBB() && downUI) return offerAnotherCheck(DorvoLang::s8);
    obbloadendbool = true;
    StartScene();
}

// The flag is left alone while there is no pop-up; the splash then stays up until `loginAnim`
// closes it.
void GameLoading::closeSplashBehindPopup() {
    if (downUI && !std::exchange(isCallCloseSplash, true)) start(closeSplashSoon());
}

/// When the native side falls silent the player may check again or quit. A late line still leads on.
void GameLoading::watchObbCheck() {
    if (!obbHeardAt_ || Clock::realTime() - *obbHeardAt_ < longestSilence) return;
    // Emptied first, so that one silence makes one offer and not one in each frame. With the last
    // line heard at second 100, the offer comes in the first update at or after second 130.
    obbHeardAt_.reset();
    DorvoDebug::LogWarning("the check of the expansion files doesn't answer");
    offerAnotherCheck(DorvoLang::s1);
}

void GameLoading::offerAnotherCheck(const std::string& reason) {
    if (downUI) downUI->offerAnotherCheck(reason);
    closeSplashBehindPopup();
}

void GameLoading::reportObbProgress(const std::string& percent, const std::string& speed) {
    if (!std::exchange(reportBool, true)) GameReport::gameReportData("1");
    if (++report_n < linesPerReport) return;
    report_n = 0;
    GameReport::gameReportDataByDefault("2", percent + "#" + speed + "#exp_a");
}

/// False when one can't be read: the game would start without its assets.
bool GameLoading::parserOBB() {
    // The patch file is only opened when the main one hasn't failed. It alone may bring scripts,
    // and only if `luaFromOBB` says so.
    return openStoreFile(SDKEventManager::GetObbPath(), false) &&
           openStoreFile(SDKEventManager::GetObbPatchPath(), DorvoVer::luaFromOBB());
}

/// A damaged one is deleted, so that the next check fetches it anew.
bool GameLoading::openStoreFile(const std::string& path, bool bringsScripts) {
    // A file that was deleted here as damaged has to come back before the launch may go on; its
    // absence no longer counts as harmless.
    if (path == damagedFile_ && !Files::isFile(path)) return false;  // others may be missing: not every app has two
    try {
        if (UpdateVerControl::parserPath(path, false, false, bringsScripts) != UpdateVerControl::badIndex) return true;
    } catch (const FileError& error) {
        DorvoDebug::LogWarning(error.what());
        return false;
    } catch (const FormatError& error) {
        DorvoDebug::LogWarning(error.what());
    }
    DorvoDebug::LogWarning("an expansion file is damaged", path);
    // The package is taken out of the update control before its file goes, so that nothing stays
    // registered for a path that no longer exists.
    UpdateVerControl::removePkg(path);
    DorvoIO::DeleteFile(path);
    damagedFile_ = path;
    return false;
}

// On to the main scene ------------------------------------------------------------------------------------------------

void GameLoading::StartScene() {
    if (std::exchange(_startScene_bool, true)) return;
    stopPicRound();
    setBar(0);
    openSharedScenePackage();
    loginAnim();
}

void GameLoading::stopPicRound() {
    pic_set_n = 0;
    DorvoDebug::Log("stopPicRound");
}

void GameLoading::initScreen() { letterbox_.emplace(sceneObject()); }

void GameLoading::loginAnim() {
    // Made before "main" is loaded and kept across scenes, since it would otherwise go away
    // together with this one. It may be missing, and the launch continues without it.
    dengluAB = animation_.make();
    if (dengluAB) {
        dengluAB->keepAcrossScenes();
        dengluAB->setActive(false);
    }
    startLoadMain();
    SDKEventManager::CloseSplash();
}

void GameLoading::startLoadMain() {
    if (!transform().find("topBlock")) return DorvoDebug::LogError("the first scene has no topBlock");
    if (!Scenes::load("main")) return DorvoDebug::LogError("there is no scene main");
    setBar(0.8f);
}

void GameLoading::setBar(float value) {
    Ref<Transform> place = transform().find("bg/progressBar");
    if (auto* bar = place ? place->sceneObject().get<DorvoProgressBar>() : nullptr) bar->setValue(value);
}

// The first check must stand before the early return, as it has to run in frames where the size
// hasn't changed. `letterbox_` is empty until `initScreen`, and stays so in a rejected second
// component.
void GameLoading::onUpdate() {
    watchObbCheck();
    if (!letterbox_ || !letterbox_->hasResized()) return;
    const float room = bCanvasScalerWidth ? letterbox_->fitSides(designWidth, designHeight)
                                          : letterbox_->fitEnds(designWidth, designHeight);
    bCanvasScalerWidth ? letterbox_->showSides() : letterbox_->showEnds();
    if (room >= 0) return;
    // Negative room means that the bars don't fit this way round. The other way is chosen, and
    // forgetting the size lets the next update get past `hasResized` and lay everything out again.
    bCanvasScalerWidth = !bCanvasScalerWidth;
    letterbox_->forgetSize();
}

void GameLoading::describe(ClassOf<GameLoading>& it) {
    it.extends<Component>();
    it.holds(&GameLoading::downUI);
    it.variable("instance", &GameLoading::instance);
    it.variable("productCode", &DorvoVer::productCode);
    it.variable("sdk", &SDK::instance);
    it.variable("shake", &GameLoading::shake);
    it.variable("resshared", &GameLoading::resshared);
    it.variable("dengluAB", &GameLoading::dengluAB);
    it.variable("pic_caches", &GameLoading::pic_caches);
}
DORVO_CLASS(GameLoading);

}  // namespace dorvo
