#include "app/GameMain.h"

#include <glm/geometric.hpp>

#include "app/GameModelLocator.h"
#include "app/GameuiPanel.h"
#include "app/ShakePhone.h"
#include "base/GameSaveData.h"
#include "base/SharedObject.h"
#include "base/StringSplitter.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "config/Services.h"
#include "core/DorvoDebug.h"
#include "core/DorvoTimeUtils.h"
#include "core/ThreadManager.h"
#include "core/WriteLog.h"
#include "diagnostics/ProfilerPanel.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Application.h"
#include "engine/platform/CrashService.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundListener.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "launch/GameLoading.h"
#include "launch/Loading.h"
#include "launch/Loading1.h"
#include "launch/UILoading.h"
#include "media/DorvoVideoPlayer.h"
#include "media/DrawLine.h"
#include "media/GameVideoPlayer.h"
#include "media/Replay.h"
#include "media/ScreenShotTools.h"
#include "media/VoiceChatManager.h"
#include "media/VoiceChatUserConfig.h"
#include "net/DorvoSocketManager.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/ResManager.h"
#include "scene/ARctrl.h"
#include "scene/DorvoRoleEffectEnum.h"
#include "scene/DorvoRoleMaterial.h"
#include "scene/DorvoRoleShadow.h"
#include "scene/DorvoShadowComp.h"
#include "scene/SceneAssets.h"
#include "scene/SceneEnum.h"
#include "script/DorvoCallLuaTool.h"
#include "script/DorvoLuaBinder.h"
#include "script/DorvoLuaBinderOne.h"
#include "script/LuaScriptMgr.h"
#include "script/LuaState.h"
#include "sdk/GameCustomBehaviourEventContants.h"
#include "sdk/SDK.h"
#include "sdk/SDKProxyManager.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoThemeManager.h"
#include "ui/DorvoTouchUI.h"
#include "ui/DorvoUIRoot.h"
#include "ui/UIMaterialManager.h"
#include "ui/widgets/DorvoButton.h"
#include "update/VersionControl.h"
#include "update/VersionListVO.h"

namespace dorvo {

/// A packaged template that becomes a panel of the UI root, with a sorting order of its own.
struct GameMain::Panel {
    const char* path;       // of a built-in resource, or of a package that holds it under the last part
    const char* traces[3];  // on a desktop, from a package, built in
    int sortingOrder;       // below 0: it doesn't belong to the UI root
};

namespace {

/// Desktop builds read everything from the built-in resources, unless they play a phone.
bool isDesktop() { return ToolUtils::isWinPlayer() && !DorvoCore::forcePC(); }

std::string packagePath(const std::string& path) {
    return DorvoServices::getPhoneUrl(DorvoServices::getGamePathURL() + path + "." + StringUtils::bundleExtension);
}

void reportEnterGame(const char* where) {
    DorvoLuaIO::gameFullBehaviourReport(GameCustomBehaviourEventContants::behEvt_enterGame, where, "", "");
}

/// Every layer but one.
std::uint32_t layersWithout(std::int32_t layer) { return ~(1u << (layer & 31)); }

}  // namespace

constinit Ref<GameMain> GameMain::s_GameMain;
constinit Ref<DorvoTouchUI> GameMain::touchUI;
bool GameMain::s_UIRootStart = false;
bool GameMain::s_StartupManagerStart = false;
bool GameMain::s_GameMainStart = false;
bool GameMain::flag6 = true;
std::optional<std::string> GameMain::arKey;
bool GameMain::crashReportInited_ = false;

// The way up ---------------------------------------------------------------------------------------------------------

void GameMain::BeforeSceneLoad() {
    Application::setSleepTimeout(Application::neverSleep);
    Tolvane::SDKProxyManager::Initialize();
}

void GameMain::onCreated() {
    DorvoGame::onCreated();
    Application::setBackgroundLoadingPriority(Application::Priority::high);
    StringSplitter::init();
    if (Ref<SceneObject> profile = SceneObject::find("profile"))
        ProfilerPanel::profile = Ref<ProfilerPanel>(profile->get<ProfilerPanel>());
    if (Ref<SceneObject> root = SceneObject::find("UI Root")) {
        DorvoCore::uiRoot = Ref<DorvoUIRoot>(root->get<DorvoUIRoot>());
        root->add<LuaScriptMgr>();
    }
}

void GameMain::onStart() {
    DorvoLang::Init();
    if (DorvoVer::isInter()) DorvoVer::getLang();
    DorvoCore::packclientVersion->isInPack = true;
    SharedObject::ios_key = DorvoVer::code_name() + SharedObject::ios_key_base;
    trace("reportid", SharedObject::ios_key);
    GameSaveData::parser1();
    if (ToolUtils::isWinPlayer()) Application::setWindowSize(640, 1136);
    s_GameMain = Ref<GameMain>(this);
    if (started) return;
    DorvoGame::onStart();

    if (Ref<SceneObject> target = SceneObject::find("plotCameraTarget"))
        plotCameraTarget_ = Ref<Transform>(&target->transform());
    if (Ref<SceneObject> light = SceneObject::find("lightCamera"))
        if (auto* camera = light->get<Camera>()) camera->occlusionCulling = false;
    if (Ref<Camera> camera = getGameClearColorCamera()) camera->occlusionCulling = false;
    resetShadow();
    s_GameMainStart = true;
    log::information(DorvoTimeUtils::getNowFormat("/"));

    if (DorvoCore::uiRoot)
        if (auto* listener = DorvoCore::uiRoot->sceneObject().get<SoundListener>()) listener->destroy();
    Ref<SceneObject> sound = SceneObject::make("sound");
    sound->add<SoundListener>();
    DorvoCore::soundObj = sound;
    if (ToolUtils::isWinPlayer()) Application::setQualityLevel(2);

    if (GameLoading::dengluAB) GameLoading::dengluAB->setActive(true);
    if (ToolUtils::isRelease()) {
        LoadResouces();
        LoadResouces2();
    }
    LoadResouces3();
    loadSelectServerScene();
    initApp();
    update_n_ = 0;
    initAtlas();
    loadGameuiPanel();
}

void GameMain::initApp() {
    std::string cache = Folders::persistentData();
    if (cache.empty() && ToolUtils::isAndroid()) {
        log::information("persistentDataPath is null");
        cache = SDK::getCachePath();
        cache = cache.substr(0, cache.rfind('/'));
    }
    CacheFolder::path = cache;
    if (!Files::exists(VersionControl::getXMLPath())) Loading::isFirstInstall = DorvoLuaIO::isFirstInstall = true;
    DorvoLuaIO::createDirectory(cache);
    log::information("_cachePath," + cache);
    log::information(Folders::packagedAssets());

    Application::setTargetFrameRate(30);
    DorvoCompRenderQueue::setUpdateTotal(2 * DorvoEngConfig::targetFrameRate, -1, 5);
    Application::setPortraitOnly();
    if (ToolUtils::isRelease() && ToolUtils::isWinPlayer()) Application::setWindowSize(512, 908);
    Application::setConnectionLimit(512);

    DorvoSceneEnum::init();
    ThreadManager::Instance()->init();
    WriteLog::run();
    DorvoServices::init();
    Services::init();
    DorvoCore::instance()->initAll();
    UIMaterialManager::instance()->init();
    ResManager::init();
    GameModelLocator::Instance()->init();
    DorvoInputManager::init();
    DorvoThemeManager::init();
    initConfig();

    if (Ref<SceneObject> cached = SceneObject::find("ConfigCache")) cached->destroy();
    DorvoDebug::Log(DorvoTimeUtils::getRealTime(), "---GameLoading---");
    CacheFolder::pictures = CacheFolder::path;
    if (ToolUtils::isAndroid() && SDK::instance) {
        CacheFolder::pictures = SDK::instance->GetSdcardPath() + "/" + Application::identifier();
        DorvoLuaIO::createDirectory(CacheFolder::pictures);
        DorvoDebug::Log("img cachePath", CacheFolder::pictures);
    }
    if (Ref<SceneObject> model = SceneObject::find("UI Root/fullmodel")) model->destroy();
    trace(">>>>>>>>gameInfo read");
}

void GameMain::initConfig() {
    DorvoEngConfig::getGameSocket = [] { return DorvoCore::mainSocketManager; };
    DorvoEngConfig::getChatSocket = [] { return DorvoCore::chatSocketManager; };
}

void GameMain::onUpdate() {
    if (Loading1::delDictQueue) Loading1::delDictQueue->pump();
    DorvoGame::onUpdate();

    // The loading screen stands on the second frame, and the launch begins on the fourth.
    if (update_n_ >= 0) {
        ++update_n_;
        if (update_n_ == 2 && DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->showUILoading();
        if (update_n_ == 4) Loading::Instance()->startGame();
        if (update_n_ == 10 * DorvoEngConfig::targetFrameRate) update_n_ = -1;
    }
    if (update_n2_ >= 0) {
        if (++update_n2_ >= 2) DorvoLuaBinder::Update(LuaScriptMgr::Instance->getLuaState());
        checkInitLuas();
    }
    UIMaterialManager::instance()->update();
}

// The start-up's screens ---------------------------------------------------------------------------------------------

Ref<SceneObject> GameMain::loadPanel(const Panel& panel, Ref<AssetPackage>* keep) {
    Ref<SceneObject> made;  // the template, then its copy
    int route = isDesktop() ? 0 : ToolUtils::isRelease() ? 1 : 2;
    std::string path = DorvoVer::res_v + panel.path;
    if (route == 1) {
        Ref<AssetPackage> package = keep && *keep ? *keep : AssetPackage::open(packagePath("/res/ui/" + path));
        if (keep) *keep = package;
        if (package) made = package->load<SceneObject>(path.substr(path.rfind('/') + 1));
    } else {
        made = Resources::load<SceneObject>(path);
    }
    if (!made) {
        DorvoDebug::LogError("there is no template", path);
        return nullptr;
    }
    bool inUI = panel.sortingOrder >= 0 && DorvoCore::uiRoot;
    made = made->copy(inUI ? Ref<Transform>(&DorvoCore::uiRoot->transform()) : nullptr);
    if (panel.sortingOrder >= 0) {
        if (auto* canvas = made->get<Canvas>()) {
            canvas->setOverridesSorting(true);
            canvas->setSortingOrder(panel.sortingOrder);
        }
    }
    trace(panel.traces[route]);
    return made;
}

void GameMain::LoadResouces() {
    if (isDesktop()) return;
    Ref<AssetPackage> package =
        AssetPackage::open(packagePath("/res/ui/" + DorvoVer::res_v + "atlas2/uiloadinglogin/mainloginatlas"));
    std::vector<std::string> names = package ? package->names() : std::vector<std::string>();
    if (names.empty()) return;
    auto found =
        std::find_if(names.begin(), names.end(), [](const std::string& name) { return name.ends_with(".template"); });
    DorvoThemeManager::putAtlas2("mainloginatlas",
                                 package->load<Object>(found == names.end() ? names.front() : *found));
}

void GameMain::LoadResouces2() {
    if (!isDesktop()) fonts_ab_ = AssetPackage::open(packagePath("/res/ui/font/ch/chref"));
}

void GameMain::LoadResouces3() {
    if (!isDesktop() && ToolUtils::isRelease())
        bg_1_ab_ = AssetPackage::open(packagePath("/res/ui/res/img2/loading/bg_1"));
    loadPanel({"gui/scene/uiloadinglogin",
               {"GameMain load uiloadinglogin1", "GameMain load uiloadinglogin2", "GameMain load uiloadinglogin3"},
               50},
              &uiloginLogin_ab_);
    if (bg_1_ab_) bg_1_ab_->unload(false);
}

void GameMain::loadGameuiPanel() {
    Ref<SceneObject> panel =
        loadPanel({"gui/scene/gameuipanel",
                   {"GameMain load gameuipanel1", "GameMain load gameuipanel2", "GameMain load gameuipanel3"},
                   1100},
                  &gameuipanel_ab_);
    if (panel) gameuiPanel = Ref<GameuiPanel>(panel->get<GameuiPanel>());
}

void GameMain::loadSelectServerScene() {
    startLoadDenglu_ = true;
    const Ref<SceneObject>& login = GameLoading::dengluAB;
    if (login && DorvoCore::uiRoot) {
        login->transform().setParent(Ref<Transform>(&DorvoCore::uiRoot->transform()));
        if (auto* canvas = login->get<Canvas>()) {
            canvas->setOverridesSorting(true);
            canvas->setSortingOrder(0);
        }
        for (std::int32_t i = 0; i < 2; ++i)
            if (Ref<Transform> child = login->transform().child(i)) child->sceneObject().setActive(true);
    }
    if (DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->showUILoadingBG(false);
}

void GameMain::startLoadDenglu() {
    startLoadDenglu_ = true;
    if (GameLoading::dengluAB) GameLoading::dengluAB->setActive(true);
}

void GameMain::unloadSelectServerScene() {
    if (GameLoading::dengluAB) GameLoading::dengluAB->setActive(false);
    startLoadDenglu_ = false;
}

void GameMain::delBg_1() {
    if (bg_1_ab_) bg_1_ab_->unload(false);
    bg_1_ab_ = nullptr;
    if (uiloginLogin_ab_) uiloginLogin_ab_->unload(true);
    uiloginLogin_ab_ = nullptr;
}

void GameMain::showUILoadingLogin() {
    if (DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->showUILoading();
}
void GameMain::hideUILoadingLogin() {
    if (DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->hideUILoading();
}

namespace {

/// None while the scripts keep progress from the loading screen.
Ref<UILoading> loadingScreen() {
    if (!DorvoUIRoot::Instance() || !DorvoCore::showLoadProgressBool) return nullptr;
    return DorvoUIRoot::Instance()->getUILoading();
}

}  // namespace

void GameMain::setUILoadingProgress(float value, bool tween, float time) {
    Ref<UILoading> screen = loadingScreen();
    if (!screen) return;
    screen->setProgress(value, tween, time);
    trace("setUILoadingProgress", value, tween, time);
}

void GameMain::addUILoadingInfo(const std::string& info, bool stopTween) {
    if (Ref<UILoading> screen = loadingScreen()) screen->addInfo(info + "\n", stopTween);
}

std::int32_t GameMain::getSelectXianLuIndex() {
    Ref<UILoading> screen = DorvoUIRoot::Instance() ? DorvoUIRoot::Instance()->getUILoading() : nullptr;
    return screen ? screen->getSelectIndex() : 0;
}

void GameMain::movePopwinFront() {
    if (DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->movePopwinFront();
}

// Hand-over to the scripts -------------------------------------------------------------------------------------------

void GameMain::StartLuaLoading() {
    trace("StartLuaLoading");
    LuaScriptMgr::Instance->Init();
    if (DorvoLuaBinder::flag1) {
        DorvoLuaBinder::BindEngine2(LuaScriptMgr::Instance->getLuaStateNew());
        DorvoLuaBinderOne::preBind();  // the main script can't start without these classes
    } else {
        update_n2_ = 0;
    }
}

void GameMain::loadMainLua() {
    if (loadMainLua_) return;
    reportEnterGame("GameMain.loadMainLua");
    loadMainLua_ = true;
    setUILoadingProgress(0.8f, true, 2);
    UILoading::clearPicCache();
    LuaScriptMgr::Instance->loadLuas();
    trace("loadMainLua inited", DorvoCore::haveRoled, DorvoCore::haveRoled2);
    DorvoEngConfig::luaInit = true;
    ToolUtils::c_isRelease2 = true;
    setUpLogging();
    DorvoEngConfig::initConfig();
    trace("loadMainLua inited2222", DorvoDebug::enabled);
    checkInitLuas();
}

/// What is logged from now on: the remote level first, then what developers and test builds need.
void GameMain::setUpLogging() {
    const Ref<ProfilerPanel>& panel = ProfilerPanel::profile;
    auto showPanel = [&](bool show) {
        if (panel) panel->setEnabled(show);
    };
    std::int32_t level = DorvoCore::httpVersion->logRec;
    if (level == 0) {
        showPanel(false);
        WriteLog::unRegisterLogCallback();
    } else if (level > 0) {
        DorvoDebug::enabled = true;
        showPanel(true);
    }
    bool developing = ToolUtils::isPC() || DorvoCore::IsTest();
    if (developing || DorvoCore::clientVersion->forceLog) {
        DorvoDebug::enabled = true;
        if (panel) panel->cpu = developing && (ToolUtils::isEditor() || ToolUtils::isWinPlayer());
        showPanel(true);
    }
    WriteLog::unRegisterLogCallback();
    if ((DorvoDebug::enabled || DorvoCore::IsTest()) && DorvoVer::logRec > 0) {
        WriteLog::registerLogCallback(false);
        DorvoDebug::Log(DorvoDebug::getSystemInfo());
    }
}

void GameMain::checkInitLuas() {
    if (DorvoLuaBinder::parserEnd() && DorvoEngConfig::luaInit) InitLuas();
}

void GameMain::InitLuas() {
    if (std::exchange(DorvoEngConfig::scriptsStarted, true)) return;
    reportEnterGame("GameMain.InitLuas");
    trace("InitLuas1111111", DorvoDebug::enabled);
    LuaState::useLog = false;
    DorvoEngConfig::targetFrameRate = 30;
    update_n2_ = -1;
    if (SDK::instance)
        CrashService::setUserId(std::to_string(DorvoCore::clientVersion->res_v) + "/" + SDK::instance->GetMac());
    if (!DorvoVideoPlayer::videoPlayer) {
        DorvoDebug::LogError("video not find");
        return;
    }
    if (ToolUtils::isRelease()) LuaScriptMgr::Instance->DoString("require 'GameMain'", "GameMain");
    else LuaScriptMgr::Instance->DoFile("GameMain");
    LuaScriptMgr::Instance->CallLuaFunction2("GameMain.Start", Ref<Object>(this));
    DorvoCallLuaTool::callLua("DorvoLuaHooks.logEnabled", DorvoDebug::enabled ? 1 : 0);
    trace("InitLuas2222222", DorvoDebug::enabled);
}

void GameMain::initCrashReporter() {
    if (!m_crashReport || ToolUtils::isEditor() || std::exchange(crashReportInited_, true)) return;
    std::string id = DorvoVer::getCrashReportId();
    trace(id);
    CrashService::start(id);
    if (SDK::instance) CrashService::setUserId(SDK::instance->GetMac());
    CrashService::catchExceptions();
    CrashService::writeLine("crash reporter started");
    DorvoDebug::Log("crash reporter started");
}

void GameMain::onQuit() {
    hideAR();
    appQuit();
}

// Panels on demand ---------------------------------------------------------------------------------------------------

Ref<DorvoVideo> GameMain::getVideo() {
    if (!gameVideoObj) {
        Ref<SceneObject> panel =
            loadPanel({"gui/scene/videopanel",
                       {"GameMain load videopanel1", "GameMain load videopanel2", "GameMain load videopanel3"},
                       1200},
                      &videopanel_ab_);
        if (panel) gameVideoObj = Ref<GameVideoPlayer>(panel->get<GameVideoPlayer>());
    }
    return gameVideoObj ? gameVideoObj->player : nullptr;
}

Ref<DorvoTouchUI> GameMain::getTouch() {
    if (!touchUI) {
        Ref<SceneObject> panel =
            loadPanel({"gui/global/touch",
                       {"GameMain load openTouch111", "GameMain load openTouch222", "GameMain load openTouch333"},
                       1100});
        if (panel) touchUI = Ref<DorvoTouchUI>(panel->get<DorvoTouchUI>());
    }
    return touchUI;
}

void GameMain::setTouchUIVisible(bool visible) {
    if (Ref<DorvoTouchUI> touch = getTouch()) touch->sceneObject().setActive(visible);
}

Ref<Replay> GameMain::getReplay() {
    if (!replay_ && DorvoCore::uiRoot) replay_ = DorvoCore::uiRoot->sceneObject().add<Replay>();
    return replay_;
}

bool GameMain::startAR(const std::string& key) {
    arKey = key.empty() && SDK::instance ? SDK::instance->GetArParams() : key;
    if (arc_) {
        arc_->sceneObject().setActive(true);
    } else {
        Ref<SceneObject> view =
            loadPanel({"ar/arp", {"GameMain load ar1", "GameMain load ar2", "GameMain load ar3"}, -1}, &arc_ab_);
        if (view) arc_ = Ref<ARctrl>(view->get<ARctrl>());
    }
    return arc_ && arc_->FindSuc();
}

void GameMain::hideAR() {
    if (arc_) arc_->sceneObject().destroyNow();
    arc_ = nullptr;
}

Ref<VoiceChatManager> GameMain::createVoiceChat(const std::string& openId, const Bytes& authBuffer,
                                                const std::string& appId) {
    if (!m_VoiceChatManager) {
        Ref<SceneObject> object = SceneObject::make("VoiceChat");
        VoiceChatUserConfig::Init(appId, openId, authBuffer);
        m_VoiceChatManager = object->add<VoiceChatManager>();
    }
    return m_VoiceChatManager;
}

void GameMain::setShakePhoneEnabled(bool enabled, float checkDistance, bool vibrate) {
    if (!GameLoading::shake) GameLoading::shake = SceneObject::make("shake")->add<ShakePhone>();
    GameLoading::shake->check_dis = checkDistance;
    GameLoading::shake->enabledShake = vibrate;
    GameLoading::shake->setEnabled(enabled);
}

// Rays into the scenes -----------------------------------------------------------------------------------------------

bool GameMain::IsPointerOverUIObject(Vector2 position) { return static_cast<bool>(EventSystem::objectAt(position)); }

namespace {

bool pointerIsOnUI() { return static_cast<bool>(EventSystem::objectAt(Input::mousePosition())); }
bool inEdgeBlock(Vector3 point) {
    return DorvoUIRoot::Instance() && DorvoUIRoot::Instance()->checkClickInLeftOrRight(point.x, point.y);
}

/// The engine's errors count as no hit.
template <class F>
auto castRay(F&& cast) -> decltype(cast()) {
    try {
        return cast();
    } catch (const std::exception&) {
        return {};
    }
}

}  // namespace

Ref<Camera> GameMain::rayCamera(std::int32_t type) const {
    return type == 0 ? DorvoCore::popSceneCam : DorvoCore::battleMiddleCam;
}

Ref<Transform> GameMain::cameraRaycastHit(std::int32_t cameraType) {
    Vector3 pointer(Input::mousePosition(), 0);
    if (pointer.x > 1000000 || (flag6 && (pointerIsOnUI() || inEdgeBlock(pointer)))) return nullptr;
    return castRay([&] {
        Ref<Camera> camera = rayCamera(cameraType);
        return Physics::raycast(camera->screenToRay(Vector2(pointer)), 1000, camera->cullingMask).transform;
    });
}

RaycastHit GameMain::cameraRaycastHit2(std::int32_t cameraType, std::int32_t outMask) {
    Vector3 pointer(Input::mousePosition(), 0);
    if (flag6 && (pointerIsOnUI() || inEdgeBlock(pointer))) return {};
    return castRay([&] {
        return Physics::raycast(rayCamera(cameraType)->screenToRay(Vector2(pointer)), 1000, layersWithout(outMask));
    });
}

RaycastHit GameMain::cameraRaycastHit3(std::int32_t cameraType, Vector3 point, float distance, std::int32_t outMask) {
    if (flag6 && inEdgeBlock(point)) return {};
    return castRay([&] {
        return Physics::raycast(rayCamera(cameraType)->screenToRay(Vector2(point)), distance, layersWithout(outMask));
    });
}

std::vector<RaycastHit> GameMain::cameraRaycastAllHit(std::int32_t cameraType, Vector3 point, float distance,
                                                      std::int32_t outMask) {
    if (flag6 && pointerIsOnUI()) return {};
    return castRay([&] {
        return Physics::raycastAll(rayCamera(cameraType)->screenToRay(Vector2(point)), distance,
                                   layersWithout(outMask));
    });
}

std::vector<RaycastHit> GameMain::cameraRaycastAllHit2(std::int32_t, Vector3 from, Vector3 to, float distance,
                                                       std::int32_t outMask) {
    if (flag6 && pointerIsOnUI()) return {};
    return castRay([&] {
        return Physics::raycastAll(Ray{from, glm::normalize(to - from)}, distance, layersWithout(outMask));
    });
}

// Shadows and detail -------------------------------------------------------------------------------------------------

void GameMain::setShadow(bool shadow) {
    _bShadow = shadow;
    resetShadow();
}

void GameMain::resetShadow() {
    if (!lightCamera_) lightCamera_ = SceneObject::find("lightCamera");
    if (!lightCamera_) {
        _bShadow = false;
    } else if (!lightCamera_->get<Camera>()) {
        _bShadow = false;
        lightCamera_->setActive(false);
    } else {
        lightCamera_->setActive(_bShadow);
    }
}

void GameMain::setRenderLevel(const Ref<SceneObject>& root, std::int32_t level) {
    trace("setRenderLevel", level);
    DorvoCore::renderLevel = level;
    setShadow(level != DorvoRoleEffectEnum::RenderLevel_L);
    if (!root) return;
    for (auto& one : root->getBelow<DorvoShadowComp>(true)) one->resetShader(), one->resetShadowParam();
    for (auto& one : root->getBelow<DorvoRoleMaterial>(true)) one->resetEffect(true);
    for (auto& one : root->getBelow<DorvoRoleShadow>(true)) one->resetShader();
    for (auto& one : root->getBelow<SceneAssets>(true)) one->reflashRender();
}

void GameMain::refreshShadowComp(const Ref<Transform>& below) {
    if (!below) return;
    for (auto& one : below->sceneObject().getBelow<DorvoShadowComp>()) one->resetShadowParam();
}

Ref<SceneObject> GameMain::getGameClearColorCameraGO() {
    if (!clearColorCameraObject_) clearColorCameraObject_ = SceneObject::find("GameClearColorCamera");
    return clearColorCameraObject_;
}

Ref<Camera> GameMain::getGameClearColorCamera() {
    if (!clearColorCamera_)
        if (Ref<SceneObject> object = getGameClearColorCameraGO())
            clearColorCamera_ = Ref<Camera>(object->get<Camera>());
    return clearColorCamera_;
}

// Pictures -----------------------------------------------------------------------------------------------------------

void GameMain::setScreenShotRect(Rect rect) { ScreenShotTools::Instance().shotRect = rect; }

void GameMain::OpenTrailCamera() {
    if (!DorvoCore::trailCam || !DorvoCore::trailObj) return;
    DorvoCore::trailCam->sceneObject().setActive(true);
    DorvoCore::trailCam->setEnabled(true);
    DorvoCore::trailObj->setActive(true);
}

namespace {

void switchTrailOff() {
    if (!DorvoCore::trailCam || !DorvoCore::trailObj) return;
    DorvoCore::trailCam->sceneObject().setActive(false);
    DorvoCore::trailCam->setEnabled(false);
    DorvoCore::trailObj->setActive(false);
}

}  // namespace

void GameMain::CloseTrailCamera() {
    if (DorvoCore::trailObj)
        if (auto* line = DorvoCore::trailObj->get<DrawLine>()) line->release();
    switchTrailOff();
}

void GameMain::SendTrailCameraTexture(const Bytes& picture) {
    sendEvent("OnSendTrailTextureEvent", picture);
    switchTrailOff();
}

// Notices ------------------------------------------------------------------------------------------------------------

void GameMain::sendEvent(const char* name, const Value& data, const Value& data2) {
    dispatchEvent(create<DorvoEvent>(name, data, data2));
}
void GameMain::uploadIcon(const std::string& path) { sendEvent("OnUploadIconEvent", path); }
void GameMain::uploadIconServerSucceed(const Value& answer) { sendEvent("uploadIconServerSucceedEvent", answer); }
void GameMain::uploadIconServerError(const Value& code) { sendEvent("uploadIconServerErrorEvent", code); }
void GameMain::choiceUploadIconError() { sendEvent("choiceUploadIconErrorEvent"); }
void GameMain::gcloidVoiceJoinRoom(const Value& message) { sendEvent("OnJoinRoomComplete", message); }
void GameMain::gcloidVoiceQuitRoom(const Value& message) { sendEvent("OnQuitRoomComplete", message); }
void GameMain::gcloidVoiceChangeRoom(const Value& message) { sendEvent("OnChangeRoomComplete", message); }
void GameMain::gcloidVoiceMemberVoice(const Value& members, std::int32_t count) {
    sendEvent("OnMemberVoice", members, count);
}

void GameMain::saveButtonState() {
    if (!DorvoCore::uiRoot) return;
    DorvoCore::s_bFreshmanHelp = true;
    for (auto& button : DorvoCore::uiRoot->sceneObject().getBelow<DorvoButton>(true)) button->saveState();
}
void GameMain::recoverButtonState() {
    if (!DorvoCore::uiRoot) return;
    DorvoCore::s_bFreshmanHelp = false;
    for (auto& button : DorvoCore::uiRoot->sceneObject().getBelow<DorvoButton>(true)) button->recoverState();
}

// Facts --------------------------------------------------------------------------------------------------------------

bool GameMain::setLuaVersion(std::int32_t version) { return version == DorvoVer::luaVersion(); }
std::string GameMain::getLuaPath() { return ToolUtils::isRelease() ? "" : Folders::data() + "/luaBuild/"; }
Ref<DorvoSocketManager> GameMain::getGameSocket() { return DorvoCore::mainSocketManager; }
Ref<DorvoSocketManager> GameMain::getChatSocket() { return DorvoCore::chatSocketManager; }

std::string GameMain::changeCDN() {
    const Ref<VersionListVO>& remote = DorvoCore::httpVersion;
    remote->setCDN_url = "";
    const Ref<Loading1>& stage = Loading::Instance()->ld1;
    return (text::to<std::int32_t>(remote->open_https) == 1 ? "https://" : "http://") + stage->getCDN() + "/" +
           remote->cache_res_url + "/" + stage->appVer;
}

void GameMain::laterGPS() {
    if (!isSendNE_) startGetGPS_ = true;
}

void GameMain::describe(ClassOf<GameMain>& it) {
    it.extends<DorvoGame>();
    it.function("Instance", &GameMain::Instance);
    it.function("loginSDKfromPC", &DorvoVer::loginSDKfromPC);
    it.operation("onCreated", &GameMain::onCreated);
    it.operation("onStart", &GameMain::onStart);
    it.operation("onUpdate", &GameMain::onUpdate);
    it.operation("onQuit", &GameMain::onQuit);
    it.operation("StartLuaLoading", &GameMain::StartLuaLoading);
    it.operation("loadMainLua", &GameMain::loadMainLua);
    it.operation("checkInitLuas", &GameMain::checkInitLuas);
    it.operation("initCrashReporter", &GameMain::initCrashReporter);
    it.operation("getSDK", +[](GameMain&) { return SDK::instance; });

    it.operation("LoadResouces3", &GameMain::LoadResouces3);
    it.operation("loadSelectServerScene", &GameMain::loadSelectServerScene);
    it.operation("startLoadDenglu", &GameMain::startLoadDenglu);
    it.operation("unloadSelectServerScene", &GameMain::unloadSelectServerScene);
    it.operation("isSelectServerSceneLoad", &GameMain::isSelectServerSceneLoad);
    it.operation("getSelectServerSceneLoadGO", +[](GameMain&) { return Ref<SceneObject>(); });
    it.operation("showDenglu", +[](GameMain&, std::int32_t night) {});
    it.operation("get_dengluAB", +[](GameMain&) { return GameLoading::dengluAB; });
    it.operation("get_resshared", +[](GameMain&) { return GameLoading::resshared; });
    it.operation("delBg_1", &GameMain::delBg_1);
    it.operation("showUILoadingLogin", &GameMain::showUILoadingLogin);
    it.operation("hideUILoadingLogin", &GameMain::hideUILoadingLogin);
    it.operation("setUILoadingProgress", &GameMain::setUILoadingProgress);
    it.operation("addUILoadingInfo", &GameMain::addUILoadingInfo);
    it.operation("getSelectXianLuIndex", &GameMain::getSelectXianLuIndex);
    it.operation("movePopwinFront", &GameMain::movePopwinFront);
    it.operation("getLeftWidth", +[](GameMain&) { return DorvoUIRoot::Instance()->screenLeftWidth; });
    it.operation("getTopHeight", +[](GameMain&) { return DorvoUIRoot::Instance()->screenTopHeight; });
    it.operation("getIsbCanvasScalerWidth", +[](GameMain&) { return DorvoUIRoot::Instance()->bCanvasScalerWidth; });

    it.operation("getVideo", &GameMain::getVideo);
    it.operation("getTouch", &GameMain::getTouch);
    it.operation("setTouchUIVisible", &GameMain::setTouchUIVisible);
    it.operation("getReplay", &GameMain::getReplay);
    it.operation("startAR", &GameMain::startAR);
    it.operation("hideAR", &GameMain::hideAR);
    it.operation("InitArTracking", +[](GameMain&) {});
    it.operation("createVoiceChat", &GameMain::createVoiceChat);
    it.operation("setShakePhoneEnabled", &GameMain::setShakePhoneEnabled);

    it.operation("getPlotCameraTarget", +[](GameMain& self) { return self.plotCameraTarget_; });
    it.operation("getLightCamera", +[](GameMain& self) { return self.lightCamera_; });
    it.operation("getGameClearColorCameraGO", &GameMain::getGameClearColorCameraGO);
    it.operation("getGameClearColorCamera", &GameMain::getGameClearColorCamera);
    it.operation("IsPointerOverUIObject", &GameMain::IsPointerOverUIObject);
    it.operation("cameraRaycastHit", &GameMain::cameraRaycastHit);
    it.operation("cameraRaycastHit2", &GameMain::cameraRaycastHit2);
    it.operation("cameraRaycastHit3", &GameMain::cameraRaycastHit3);
    it.operation("cameraRaycastAllHit", &GameMain::cameraRaycastAllHit);
    it.operation("cameraRaycastAllHit2", &GameMain::cameraRaycastAllHit2);
    it.operation("setRenderLevel", &GameMain::setRenderLevel);
    it.operation("refreshShadowComp", &GameMain::refreshShadowComp);

    it.operation("getSpecialScreenTex", +[](GameMain&) { return ScreenShotTools::Instance().getSpecialScreenTex(); });
    it.operation("setScreenShotRect", &GameMain::setScreenShotRect);
    it.operation("genScreenTex", +[](GameMain&) { ScreenShotTools::Instance().genScreenTex(); });
    it.operation("genFullScreenTex", +[](GameMain&) { ScreenShotTools::Instance().genFullScreenTex(); });
    it.operation("saveScreenTexFile", +[](GameMain&, std::string file, std::int32_t quality, bool toPhoto) {
        ScreenShotTools::Instance().saveScreenTexFile(file, quality, toPhoto);
    });
    it.operation("destoryScreenTex", +[](GameMain&) { ScreenShotTools::Instance().destoryScreenTex(); });
    it.operation("OpenTrailCamera", &GameMain::OpenTrailCamera);
    it.operation("CloseTrailCamera", &GameMain::CloseTrailCamera);
    it.operation("SendTrailCameraTexture", &GameMain::SendTrailCameraTexture);

    it.operation("uploadIcon", &GameMain::uploadIcon);
    it.operation("uploadIconServerSucceed", &GameMain::uploadIconServerSucceed);
    it.operation("uploadIconServerError", &GameMain::uploadIconServerError);
    it.operation("choiceUploadIconError", &GameMain::choiceUploadIconError);
    it.operation("gcloidVoiceJoinRoom", &GameMain::gcloidVoiceJoinRoom);
    it.operation("gcloidVoiceQuitRoom", &GameMain::gcloidVoiceQuitRoom);
    it.operation("gcloidVoiceChangeRoom", &GameMain::gcloidVoiceChangeRoom);
    it.operation("gcloidVoiceMemberVoice", &GameMain::gcloidVoiceMemberVoice);
    it.operation("saveButtonState", &GameMain::saveButtonState);
    it.operation("recoverButtonState", &GameMain::recoverButtonState);

    it.operation("recPlatType", +[](GameMain&) { return DorvoVer::platType; });
    it.operation("ssetPlatType", +[](GameMain&, std::int32_t type) { DorvoVer::platType = type; });
    it.operation("setLuaVersion", &GameMain::setLuaVersion);
    it.operation("getLuaPath", &GameMain::getLuaPath);
    it.operation("getRegisterCodeBool", +[](GameMain&) { return DorvoLuaBinder::flag1; });
    it.operation("changeCDN", &GameMain::changeCDN);
    it.operation("getGameSocket", &GameMain::getGameSocket);
    it.operation("getChatSocket", &GameMain::getChatSocket);
    it.operation("removeAllCache", +[](GameMain&) { Loading::removeAllCache(); });
    it.operation("quitGame", +[](GameMain&) { World::quit(); });
    it.operation("restartGame", +[](GameMain&) {});
    it.operation("laterGPS", &GameMain::laterGPS);

    it.variable("s_UIRootStart", &GameMain::s_UIRootStart);
    it.variable("s_StartupManagerStart", &GameMain::s_StartupManagerStart);
    it.variable("s_GameMainStart", &GameMain::s_GameMainStart);
    it.variable("platType", &DorvoVer::platType);
    it.variable("InitLuased", &DorvoEngConfig::scriptsStarted);
    it.variable("flag6", &GameMain::flag6);
    it.variable("s_GameMain", &GameMain::s_GameMain);
    it.variable("touchUI", &GameMain::touchUI);
    it.variable("arKey", &GameMain::arKey);
    it.property("North", &GameMain::North);
    it.property("East", &GameMain::East);
    it.property("scaleTextureType", &GameMain::scaleTextureType);
    it.property("m_Sdk", +[](GameMain&) { return SDK::instance; },
                +[](GameMain&, Ref<SDK> sdk) { SDK::instance = sdk; });
    it.property("m_crashReport", &GameMain::m_crashReport);
    it.field("protocol", &GameMain::protocol);
    it.field("privacy", &GameMain::privacy);
    it.property("_bRealTimeShadowCamera", &GameMain::_bRealTimeShadowCamera);
    it.property("bRealTimeShadowCamera", &GameMain::_bRealTimeShadowCamera);
    it.property("m_sceneGO", &GameMain::m_sceneGO);
    it.property("enterGameAfterLoadDenglu", &GameMain::enterGameAfterLoadDenglu);
    it.property("isGetNE", &GameMain::isGetNE);
    it.property("_bShadow", &GameMain::_bShadow);
    it.property("bShadow", &GameMain::bShadow, &GameMain::setShadow);
    it.property("flag55", &GameMain::flag55);
    it.property("m_VoiceChatManager", &GameMain::m_VoiceChatManager);
    it.property("gameuiPanel", &GameMain::gameuiPanel);
    it.property("gameVideoObj", &GameMain::gameVideoObj);
    it.property("_OriginalTexture", &GameMain::originalTexture);
}
DORVO_CLASS(GameMain);

}  // namespace dorvo
