/*
 * Creates the stages of the launch, starts the first, and at the end hands over to the game's
 * scripts. `onStart` only announces that the main scene is ready; `startGame` sets the stages
 * going, and `enterGame` closes the launch. In between it passes a newly chosen download address
 * to the stage that is loading, and serves as the stages' way to the loading screen. The line
 * buttons wait for two signals that may come in either order.
 */
#include "launch/Loading.h"

#include <algorithm>

#include "app/GameMain.h"
#include "base/DorvoIO.h"
#include "base/SharedObject.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/threads/ThreadManager.h"
#include "engine/time/Clock.h"
#include "launch/Loading2.h"
#include "launch/Loading3.h"
#include "launch/UILoading.h"
#include "launch/expansion/Loading4.h"
#include "launch/expansion/Loading5.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResManager.h"
#include "sdk/StartupContants.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoClickUI.h"
#include "update/VersionListVO.h"

namespace dorvo {

constinit Ref<Loading> Loading::s_Loading;

Loading::Loading() = default;
Loading::~Loading() = default;

void Loading::onStart() {
    s_Loading = Ref<Loading>(this);
    if (started) return;
    trace("Loading start");
    startBeh();
    GameMain::s_StartupManagerStart = true;
}

void Loading::startGame() {
    // `inited` is static, so a second `Loading` object in the same run can't start the launch
    // again.
    if (std::exchange(inited, true)) return;
    if (!CacheFolder::path.empty()) DorvoIO::DeleteFile(CacheFolder::path + "/clientConf.json");
    trace(Clock::time(), "--startGame---", DorvoCore::forcePC());
    startLoading();
}

// All five exist before the first one runs, because they reach each other through this object.
// Even a failure in `ld3->init` needs `ld1`, whose dialog the default `onFailed` shows.
void Loading::startLoading() {
    if (ld1) return;
    ld1 = dorvo::create<Loading1>();
    ld2 = dorvo::create<Loading2>();
    ld3 = dorvo::create<Loading3>();
    ld4 = dorvo::create<Loading4>();
    ld5 = dorvo::create<Loading5>();
    ld3->attempt([this] { ld3->init(); });
}

// `loadMainLua` stands last, so that the switches set above it are already in force when the main
// script is loaded.
void Loading::enterGame() {
    GameMain::Instance()->StartLuaLoading();
    ThreadManager::checkTimeoutEnabled = true;
    if (DorvoCore::httpVersion->isOpen(EngObjectEnum::flag_70)) ThreadManager::Instance()->startDelDict();
    LaunchStage::reportStep(Tolvane::StartupContants::before_switch_login_ui);
    SharedObject::setValue("version", DorvoCore::clientVersion->APPVERSION);
    ResManager::laterDisposeResBool = true;
    if (DorvoClickUI::instance) DorvoClickUI::instance->startLoad();
    GameMain::Instance()->loadMainLua();
}

// The cache -----------------------------------------------------------------------------------------------------------

void Loading::removeAllCache() {
    DorvoDebug::Log("removeAllCache");
    const std::string& cache = CacheFolder::path;
    if (cache.empty()) return;  // these would be folders at the root
    // The configuration first: without it a start that comes after a kill deletes the rest.
    deleteCached(cache + "/config");
    deleteCached(cache + "/update");
    // The archive stays when the scripts come from the expansion file.
    if (!DorvoVer::luaFromOBB()) deleteCached(cache + "/lua.zip");
    for (const char* file : {"/Patches.json", "/ploy.zip", "/ploy/ployMenu.xml"}) deleteCached(cache + file);
    if (DorvoIO::exitDir(cache + "/ploy/ploy")) DorvoIO::DeleteDir(cache + "/ploy/ploy", true);
}

void Loading::deleteCached(const std::string& path) {
    if (DorvoIO::exitDir(path))
        DorvoIO::DeleteDir(path, false);
    else
        DorvoIO::DeleteFile(path);
}

void Loading::markFirstInstall() { isFirstInstall = DorvoLuaIO::isFirstInstall = true; }

// The loading screen --------------------------------------------------------------------------------------------------

void Loading::changeDomain(const std::string& address) {
    if (address.empty()) return;
    trace("changeDomain", address);
    DorvoCore::httpVersion->setCDN_url = address;
    if (Loading4::bIsLoadingExp)
        ld4->changeDomain();
    else if (Loading5::bIsLoadingExp)
        ld5->changeDomain();
    else if (ld1)
        ld1->changeDomain();
}

void Loading::setLabelText(const std::string& text, bool stopTween) { LoginScreens::addInfo(text, stopTween); }

// Values outside the range are cut: 1.2 becomes 1 and -0.1 becomes 0. Unlike
// `LaunchStage::moveBar`, this doesn't ask `getProgressBool`.
void Loading::setBarValue(float value, bool tween) {
    LoginScreens::setProgress(std::clamp(value, 0.0f, 1.0f), tween, 0.5f);
}

// False only for this one code name, and there only off Android.
bool Loading::getProgressBool() { return DorvoVer::code_name() != "KVRT_kr_kr" || ToolUtils::isAndroid(); }

void Loading::showBB() {
    if (Ref<UILoading> screen = UILoading::shown()) screen->showBB();
}

std::int32_t Loading::getSelectXianLuIndex() { return LoginScreens::chosenLine(); }

void Loading::onLoginUIOK() {
    m_loginUIOK = true;
    checkShowCBByCDN();
}

void Loading::onCDNsParserOK() {
    m_cdnOK = true;
    checkShowCBByCDN();
}

// Called after each signal, and the one that completes the pair does the work. All buttons are
// hidden first, so that none is left over from a longer list: with three lines, 0, 1 and 2 are
// shown.
void Loading::checkShowCBByCDN() {
    Ref<UILoading> screen = UILoading::shown();
    if (!m_cdnOK || !m_loginUIOK || !screen) return;
    screen->hideAllCB();
    for (std::int32_t i = 0; i < std::ssize(DorvoCore::httpVersion->getAllCDN()); ++i) screen->showCB(i);
}

void Loading::describe(ClassOf<Loading>& it) {
    it.extends<DorvoBehaviour>();
    it.holds(&Loading::ld1, &Loading::ld2, &Loading::ld3, &Loading::ld4, &Loading::ld5);
    it.variable("s_Loading", &s_Loading);
}
DORVO_CLASS(Loading);

}  // namespace dorvo
