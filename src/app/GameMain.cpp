/*
 * Takes the app from its start to the call of GameMain.Start, and names what scripts may use.
 * onStart() lays the ground through initApp(), then onUpdate() counts frames and sets off the
 * loading screen and the launch. StartLuaLoading() prepares the script state and the class
 * bindings, loadMainLua() loads the scripts, and checkInitLuas() lets InitLuas() run once both are
 * done. The counters update_n_ and update_n2_ tell which phase is running; a negative one is at
 * rest. describe() ties the names to the component, its parts and static functions.
 */
#include "app/GameMain.h"

#include "app/AppNotices.h"
#include "app/GameModelLocator.h"
#include "app/GameuiPanel.h"
#include "base/GameSaveData.h"
#include "base/SharedObject.h"
#include "base/StringSplitter.h"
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
#include "core/WriteLog.h"
#include "core/threads/ThreadManager.h"
#include "diagnostics/CrashReporter.h"
#include "diagnostics/ProfilerPanel.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/TextAsset.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/SettingsFile.h"
#include "engine/log/Log.h"
#include "engine/platform/Application.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundListener.h"
#include "launch/GameLoading.h"
#include "launch/Loading.h"
#include "launch/Loading1.h"
#include "launch/UILoading.h"
#include "media/DorvoVideo.h"
#include "media/DorvoVideoPlayer.h"
#include "media/GameVideoPlayer.h"
#include "media/Replay.h"
#include "media/TrailCamera.h"
#include "media/capture/ScreenShotTools.h"
#include "media/voice/VoiceChatManager.h"
#include "net/socket/DorvoSocketManager.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/ResManager.h"
#include "scene/SceneRays.h"
#include "script/DorvoCallLuaTool.h"
#include "script/DorvoLuaBinder.h"
#include "script/DorvoLuaBinderOne.h"
#include "script/LuaScriptMgr.h"
#include "script/LuaState.h"
#include "sdk/CollectionContants.h"
#include "sdk/SDK.h"
#include "sdk/SDKProxyManager.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoTouchUI.h"
#include "ui/DorvoUIRoot.h"
#include "ui/UIMaterialManager.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/widgets/DorvoButton.h"
#include "update/VersionControl.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

// If Android gives no folder for persistent data, the one above the SDK's cache path takes its
// place. The version file is looked for before the folder is created, and its absence marks a
// first install.
void findCacheFolder() {
    CacheFolder::path = Folders::persistentData();
    if (CacheFolder::path.empty() && ToolUtils::isAndroid()) {
        log::information("persistentDataPath is null");
        CacheFolder::path = Files::above(SDK::getCachePath());
    }
    if (!Files::exists(VersionControl::getXMLPath())) Loading::markFirstInstall();
    DorvoLuaIO::createDirectory(CacheFolder::path);
    log::information("_cachePath," + CacheFolder::path);
    log::information(Folders::packagedAssets());
}

// Starts from the cache folder, so findCacheFolder() must have run. On Android with an SDK the
// pictures get a folder of their own, named after the app: a card path /card and the identifier
// a.b give /card/a.b.
void findPictureFolder() {
    CacheFolder::pictures = CacheFolder::path;
    if (!ToolUtils::isAndroid() || !SDK::instance) return;
    CacheFolder::pictures = SDK::instance->GetSdcardPath() + "/" + Application::identifier();
    DorvoLuaIO::createDirectory(CacheFolder::pictures);
    DorvoDebug::Log("img cachePath", CacheFolder::pictures);
}

/// The listener gets an object of its own, to which the sound sources are added.
void makeSoundObject() {
    // The UI root may carry a listener already. It is taken away, so that of the two only the one
    // on the sound object is left.
    if (DorvoCore::uiRoot)
        if (auto* listener = DorvoCore::uiRoot->sceneObject().get<SoundListener>()) listener->destroy();
    DorvoCore::soundObj = SceneObject::make("sound");
    DorvoCore::soundObj->add<SoundListener>();
}

// Both steps of the hand-over report through here and are told apart by the place they name.
void reportEnterGame(const char* where) {
    DorvoLuaIO::gameFullBehaviourReport(Tolvane::GameCustomBehaviourEventContants::behEvt_enterGame, where, "", "");
}

// Stops a step that would use the script state while a worker has it, since a Lua state can't
// serve two threads at once. The callers ask before they change anything, so a refused step leaves
// no trace. Without a script manager nothing can be lent, and the check passes.
void refuseWhileLent(const std::string& step) {
    if (LuaScriptMgr::Instance && LuaScriptMgr::Instance->isLent())
        throw Error(step + ": the script state is lent to a worker");
}

/// What is logged from now on: the remote level first, then what developers and test builds need.
void setUpLogging() {
    const Ref<ProfilerPanel>& panel = ProfilerPanel::profile;
    // The panel comes from the scene and may be absent, hence the test.
    auto showPanel = [&](bool show) {
        if (panel) panel->setEnabled(show);
    };
    // Zero turns the panel and the log callback off, a positive level turns logging and the panel
    // on, and a negative one leaves things as they are.
    std::int32_t level = DorvoCore::httpVersion->logRec;
    if (level == 0) {
        showPanel(false);
        WriteLog::unRegisterLogCallback();
    } else if (level > 0) {
        DorvoDebug::enabled = true;
        showPanel(true);
    }
    // Comes after the remote level and so outranks it: with a level of 0 on a PC, the panel is
    // hidden above and shown again here.
    bool developing = ToolUtils::isPC() || DorvoCore::IsTest();
    if (developing || DorvoCore::clientVersion->forceLog) {
        DorvoDebug::enabled = true;
        if (panel) panel->cpu = developing && (ToolUtils::isEditor() || ToolUtils::isWinPlayer());
        showPanel(true);
    }
    // Taken off before it may be put on, so that a second pass can't register the callback twice.
    // It comes back if the built-in level is above 0 and either logging is on or this is a test
    // build.
    WriteLog::unRegisterLogCallback();
    if ((DorvoDebug::enabled || DorvoCore::IsTest()) && DorvoVer::logRec > 0) {
        WriteLog::registerLogCallback(false);
        DorvoDebug::Log(DorvoDebug::getSystemInfo());
    }
}

}  // namespace

constinit Ref<GameMain> GameMain::s_GameMain;

// The way up ---------------------------------------------------------------------------------------------------------

void GameMain::BeforeSceneLoad() {
    Application::setSleepTimeout(Application::neverSleep);
    // Handed over as a function, so that the engine's settings file needn't know the game's saved
    // data.
    SettingsFile::settle = &GameSaveData::settle;
    Tolvane::SDKProxyManager::Initialize();
}

void GameMain::onCreated() {
    // The base comes first, as it enters this object as DorvoCore::game, on which app-wide events
    // are dispatched.
    DorvoGame::onCreated();
    Application::setBackgroundLoadingPriority(Application::Priority::high);
    StringSplitter::init();
    if (Ref<SceneObject> profile = SceneObject::find("profile"))
        ProfilerPanel::profile = Ref<ProfilerPanel>(profile->get<ProfilerPanel>());
    if (Ref<SceneObject> root = SceneObject::find("UI Root")) {
        DorvoCore::uiRoot = Ref<DorvoUIRoot>(root->get<DorvoUIRoot>());
        // The script manager becomes a component of the UI root, so this method adds none to a
        // scene without that object. onUpdate() tests LuaScriptMgr::Instance for that reason.
        root->add<LuaScriptMgr>();
    }
}

void GameMain::onStart() {
    DorvoLang::Init();
    if (DorvoVer::isInter()) DorvoVer::getLang();
    DorvoCore::packclientVersion->isInPack = true;
    // The game's code name followed by a fixed base. The key is complete before the saved data is
    // parsed below.
    SharedObject::ios_key = DorvoVer::code_name() + SharedObject::ios_key_base;
    trace("reportid", SharedObject::ios_key);
    GameSaveData::parser1();
    if (ToolUtils::isWinPlayer()) Application::setWindowSize(640, 1136);
    s_GameMain = Ref<GameMain>(this);
    // What stands above is done on every call, the rest only on the first. A second round would
    // make another sound object and begin the frame count again.
    if (started) return;
    DorvoGame::onStart();

    stage.setUp();
    s_GameMainStart = true;
    log::information(DorvoTimeUtils::getNowFormat("/"));
    makeSoundObject();
    if (ToolUtils::isWinPlayer()) Application::setQualityLevel(2);
    login.open();
    initApp();
    // Sets the frame count of onUpdate() to its beginning. It comes after initApp(), so that the
    // launch on the fourth frame finds the services set up.
    update_n_ = 0;
    initAtlas();
    panels.makeRepairPanel();
}

void GameMain::initApp() {
    findCacheFolder();
    Application::setTargetFrameRate(30);
    DorvoCompRenderQueue::setUpdateTotal(2 * DorvoEngConfig::targetFrameRate, -1, 5);
    Application::setPortraitOnly();
    // A release on Windows gets a smaller window than onStart() gave it, 512 by 908 in place of
    // 640 by 1136, in nearly the same proportions.
    if (ToolUtils::isRelease() && ToolUtils::isWinPlayer()) Application::setWindowSize(512, 908);
    Application::setConnectionLimit(512);

    // From here on the parts of the framework are set up, frames before the launch begins. The
    // script state is left alone, as StartLuaLoading() prepares it later.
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
    // Functions rather than values: the socket manager is looked up at each call, so one that is
    // made or replaced later is found too.
    DorvoEngConfig::getGameSocket = [] { return DorvoCore::mainSocketManager; };
    DorvoEngConfig::getChatSocket = [] { return DorvoCore::chatSocketManager; };

    // Either object may be absent from the scene, this one and the model further down, so both are
    // looked for before they are destroyed.
    if (Ref<SceneObject> cached = SceneObject::find("ConfigCache")) cached->destroy();
    DorvoDebug::Log(DorvoTimeUtils::getRealTime(), "---GameLoading---");
    findPictureFolder();
    if (Ref<SceneObject> model = SceneObject::find("UI Root/fullmodel")) model->destroy();
    trace(">>>>>>>>gameInfo read");
}

void GameMain::onUpdate() {
    // The queue may not exist. If it does, it gets its turn before the framework's own work.
    if (Loading1::delDictQueue) Loading1::delDictQueue->pump();
    DorvoGame::onUpdate();

    // The loading screen stands on the second frame, and the launch begins on the fourth.
    if (update_n_ >= 0) {
        ++update_n_;
        if (update_n_ == 2) LoginScreens::showLoadingScreen();
        if (update_n_ == 4) Loading::Instance()->startGame();
        // Frame 300 at 30 frames a second. The -1 keeps later frames out of this block, long after
        // both steps above have had theirs.
        if (update_n_ == 10 * DorvoEngConfig::targetFrameRate) update_n_ = -1;
    }
    // Runs from StartLuaLoading(), which sets the count to 0 if flag1 is off, until InitLuas()
    // sets it to -1. A frame in which the state is lent isn't counted and binds nothing.
    if (update_n2_ >= 0 && LuaScriptMgr::Instance && !LuaScriptMgr::Instance->isLent()) {
        // The count goes up before it is compared: the first frame gives 1 and binds nothing, the
        // second gives 2 and binds, as do those after it.
        if (++update_n2_ >= 2) DorvoLuaBinder::Update(LuaScriptMgr::Instance->getLuaState());
        checkInitLuas();
    }
    UIMaterialManager::instance()->update();
}

// Hand-over to the scripts -------------------------------------------------------------------------------------------

void GameMain::StartLuaLoading() {
    refuseWhileLent("StartLuaLoading");
    trace("StartLuaLoading");
    LuaScriptMgr::Instance->Init();
    // With flag1 the classes are bound here in one go, and the count of onUpdate() isn't started.
    // Without it that count begins at 0, and the binding is spread over the coming frames.
    if (DorvoLuaBinder::flag1) {
        DorvoLuaBinder::BindEngine2(LuaScriptMgr::Instance->getLuaStateNew());
        DorvoLuaBinderOne::preBind();  // the main script can't start without these classes
    } else {
        update_n2_ = 0;
    }
}

void GameMain::loadMainLua() {
    if (loadMainLua_) return;
    refuseWhileLent("loadMainLua");
    reportEnterGame("GameMain.loadMainLua");
    // Marked as done only after the check above, so that a call refused while the state was lent
    // can be repeated.
    loadMainLua_ = true;
    LoginScreens::setProgress(0.8f, true, 2);
    UILoading::clearPicCache();
    LuaScriptMgr::Instance->loadLuas();
    trace("loadMainLua inited", DorvoCore::haveRoled, DorvoCore::haveRoled2);
    // One of the two conditions of checkInitLuas(). It is set after loadLuas(), so that no check
    // can start the main script before the scripts are loaded.
    DorvoEngConfig::luaInit = true;
    ToolUtils::c_isRelease2 = true;
    setUpLogging();
    DorvoEngConfig::initConfig();
    trace("loadMainLua inited2222", DorvoDebug::enabled);
    // Starts the scripts at once if the bindings are finished; otherwise it does nothing, and a
    // later check has to do it.
    checkInitLuas();
}

void GameMain::checkInitLuas() {
    // Loading the scripts and binding the classes may end in either order, and the check made
    // after the later of the two gets through. Further calls change nothing, as InitLuas() returns
    // once it has run.
    if (DorvoLuaBinder::parserEnd() && DorvoEngConfig::luaInit) InitLuas();
}

void GameMain::InitLuas() {
    if (DorvoEngConfig::scriptsStarted) return;
    refuseWhileLent("InitLuas");
    // Set before the work begins, so that a call made from within it, or after a failure in it,
    // returns at the top.
    DorvoEngConfig::scriptsStarted = true;
    reportEnterGame("GameMain.InitLuas");
    trace("InitLuas1111111", DorvoDebug::enabled);
    LuaState::useLog = false;
    DorvoEngConfig::targetFrameRate = 30;
    // Ends the binding and the checks in onUpdate().
    update_n2_ = -1;
    // Crash reports carry the resource version in place of a user's name: 12 becomes "12/".
    CrashReporter::nameUser(std::to_string(DorvoCore::clientVersion->res_v) + "/");
    if (!DorvoVideoPlayer::videoPlayer) {
        DorvoDebug::LogError("video not find");
        return;
    }
    // A release leaves it to Lua's require to find the main script; other builds run it as a file.
    if (ToolUtils::isRelease())
        LuaScriptMgr::Instance->DoString("require 'GameMain'", "GameMain");
    else
        LuaScriptMgr::Instance->DoFile("GameMain");
    if (!LuaScriptMgr::Instance->GetLuaFunction("GameMain.Start"))
        log::warning("the main script has no function GameMain.Start");
    // The scripts receive this component and reach through it whatever describe() names. Whether
    // logging is on follows as 1 or 0, after Start has returned.
    LuaScriptMgr::Instance->CallLuaFunction2("GameMain.Start", Ref<Object>(this));
    DorvoCallLuaTool::callLua("DorvoLuaHooks.logEnabled", DorvoDebug::enabled ? 1 : 0);
    trace("InitLuas2222222", DorvoDebug::enabled);
}

void GameMain::onQuit() {
    // The view is destroyed while the framework still stands; appQuit() then takes down sockets,
    // threads and the script state.
    panels.hideAR();
    appQuit();
}

// What scripts find under its name -----------------------------------------------------------------------------------

namespace {

// Declared without a body, so a path that fits neither form below fails to compile instead of
// failing when a script calls it.
template <auto... path>
struct Served;
// For a function that needs no object. The component, which comes first in every operation, is
// dropped, and the other arguments are passed on.
template <class R, class... A, R (*function)(A...)>
struct Served<function> {
    static R call(GameMain&, A... arguments) { return function(arguments...); }
};
// For a part of the component and an operation of that part. With login and showAnimation the call
// becomes main.login.showAnimation(), so scripts needn't know that the part exists.
template <class Part, Part GameMain::* part, class R, class... A, R (Part::*operation)(A...)>
struct Served<part, operation> {
    static R call(GameMain& main, A... arguments) { return (main.*part.*operation)(arguments...); }
};
/// A function, or a part of the main component and one of its operations, as an operation of the main component.
template <auto... path>
constexpr auto served = &Served<path...>::call;

/// A member of a part as a property of the main component.
template <auto part, auto member>
void serveProperty(ClassOf<GameMain>& it, const char* name) {
    using Kind = std::remove_reference_t<decltype(std::declval<GameMain&>().*part.*member)>;
    // The plus turns each lambda into a plain function pointer. Reading gives a copy, so the
    // member itself is replaced only through the setter.
    it.property(
        name, +[](GameMain& main) -> Kind { return main.*part.*member; },
        +[](GameMain& main, Kind value) { main.*part.*member = value; });
}

void movePopwinFront() {
    if (DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->movePopwinFront();
}

/// The tutorial neutralises every button's pressed look, and gives it back.
void setTutorial(bool running) {
    // Without a UI root neither the flag nor a button changes. The buttons are searched for on
    // each call, so those made or destroyed during the tutorial make the two sets differ.
    if (!DorvoCore::uiRoot) return;
    DorvoCore::s_bFreshmanHelp = running;
    for (auto& button : DorvoCore::uiRoot->sceneObject().getBelow<DorvoButton>(true))
        running ? button->saveState() : button->recoverState();
}

// Empty in a release. Elsewhere a data folder /game gives /game/luaBuild/, with a slash at the end
// so that a file name can follow directly.
std::string getLuaPath() { return ToolUtils::isRelease() ? "" : Folders::data() + "/luaBuild/"; }

/// Forgets the line that was chosen by hand, and answers the address of the downloads without it.
std::string changeCDN() {
    const Ref<VersionListVO>& remote = DorvoCore::httpVersion;
    // Emptied before getCDN() is asked below, so that the address is put together with the choice
    // already gone. A host h, a folder r and an app version 5 end up as h/r/5 behind the scheme.
    remote->setCDN_url = "";
    const Ref<Loading1>& stage = Loading::Instance()->ld1;
    return Loading1::https_str() + stage->getCDN() + "/" + remote->cache_res_url + "/" + stage->appVer;
}

}  // namespace

// Scripts call by these strings, so their odd spelling has to stay, while the C++ names behind
// them are free to change. An operation takes the component as its first argument; served adds it
// for parts and static functions, and the lambdas do so for single values and small adaptations.
void GameMain::describe(ClassOf<GameMain>& it) {
    // The parts are used as template arguments below and so have to be constants.
    constexpr auto login = &GameMain::login;
    constexpr auto panels = &GameMain::panels;
    constexpr auto stage = &GameMain::stage;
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
    it.operation("initCrashReporter", served<&CrashReporter::start>);
    it.operation("getSDK", +[](GameMain&) { return SDK::instance; });

    it.operation("LoadResouces3", served<login, &LoginScreens::makeLoadingScreen>);
    it.operation("loadSelectServerScene", served<login, &LoginScreens::placeAnimation>);
    it.operation("startLoadDenglu", served<login, &LoginScreens::showAnimation>);
    it.operation("unloadSelectServerScene", served<login, &LoginScreens::hideAnimation>);
    it.operation("isSelectServerSceneLoad", +[](GameMain& self) { return self.login.isAnimationShown(); });
    // Answers an empty reference, and showDenglu after it ignores its number, so calling either
    // has no effect.
    it.operation("getSelectServerSceneLoadGO", +[](GameMain&) { return Ref<SceneObject>(); });
    it.operation("showDenglu", +[](GameMain&, std::int32_t night) {});
    it.operation("get_dengluAB", +[](GameMain&) { return GameLoading::dengluAB; });
    it.operation("get_resshared", +[](GameMain&) { return GameLoading::resshared; });
    it.operation("delBg_1", served<login, &LoginScreens::closePackages>);
    // Given without a part, these are static functions, and the component they are called on plays
    // no role.
    it.operation("showUILoadingLogin", served<&LoginScreens::showLoadingScreen>);
    it.operation("hideUILoadingLogin", served<&LoginScreens::hideLoadingScreen>);
    it.operation("setUILoadingProgress", served<&LoginScreens::setProgress>);
    it.operation("addUILoadingInfo", served<&LoginScreens::addInfo>);
    it.operation("getSelectXianLuIndex", served<&LoginScreens::chosenLine>);
    it.operation("movePopwinFront", served<&movePopwinFront>);
    it.operation("getLeftWidth", +[](GameMain&) { return DorvoUIRoot::Instance()->screenLeftWidth; });
    it.operation("getTopHeight", +[](GameMain&) { return DorvoUIRoot::Instance()->screenTopHeight; });
    it.operation("getIsbCanvasScalerWidth", +[](GameMain&) { return DorvoUIRoot::Instance()->bCanvasScalerWidth; });

    it.operation("getVideo", served<panels, &AppPanels::getVideo>);
    it.operation("getTouch", served<panels, &AppPanels::getTouch>);
    it.operation("setTouchUIVisible", served<panels, &AppPanels::setTouchUIVisible>);
    it.operation("getReplay", served<panels, &AppPanels::getReplay>);
    it.operation("startAR", served<panels, &AppPanels::startAR>);
    it.operation("hideAR", served<panels, &AppPanels::hideAR>);
    it.operation("InitArTracking", +[](GameMain&) {});
    it.operation("createVoiceChat", served<panels, &AppPanels::createVoiceChat>);
    it.operation("setShakePhoneEnabled", served<&AppPanels::setShakePhoneEnabled>);

    it.operation("getPlotCameraTarget", served<stage, &SceneStage::getPlotCameraTarget>);
    it.operation("getLightCamera", served<stage, &SceneStage::getLightCamera>);
    it.operation("getGameClearColorCameraGO", served<stage, &SceneStage::getGameClearColorCameraGO>);
    it.operation("getGameClearColorCamera", served<stage, &SceneStage::getGameClearColorCamera>);
    it.operation("IsPointerOverUIObject", served<&SceneRays::IsPointerOverUIObject>);
    it.operation("cameraRaycastHit", served<&SceneRays::cameraRaycastHit>);
    it.operation("cameraRaycastHit2", served<&SceneRays::cameraRaycastHit2>);
    it.operation("cameraRaycastHit3", served<&SceneRays::cameraRaycastHit3>);
    it.operation("cameraRaycastAllHit", served<&SceneRays::cameraRaycastAllHit>);
    it.operation("cameraRaycastAllHit2", served<&SceneRays::cameraRaycastAllHit2>);
    it.operation("setRenderLevel", served<stage, &SceneStage::setRenderLevel>);
    it.operation("refreshShadowComp", served<&SceneStage::refreshShadowComp>);

    // The tools are fetched when a script calls, not when the names are entered here.
    it.operation("getSpecialScreenTex", +[](GameMain&) { return ScreenShotTools::Instance().getSpecialScreenTex(); });
    it.operation("setScreenShotRect", +[](GameMain&, Rect rect) { ScreenShotTools::Instance().shotRect = rect; });
    it.operation("genScreenTex", +[](GameMain&) { ScreenShotTools::Instance().genScreenTex(); });
    it.operation("genFullScreenTex", +[](GameMain&) { ScreenShotTools::Instance().genFullScreenTex(); });
    it.operation(
        "saveScreenTexFile", +[](GameMain&, std::optional<std::string> file, int quality, bool toPhoto) {
            ScreenShotTools::Instance().saveScreenTexFile(file, quality, toPhoto);
        });
    it.operation("destoryScreenTex", +[](GameMain&) { ScreenShotTools::Instance().destoryScreenTex(); });
    it.operation("OpenTrailCamera", served<&TrailCamera::open>);
    it.operation("CloseTrailCamera", served<&TrailCamera::close>);
    it.operation("SendTrailCameraTexture", served<&TrailCamera::sendPicture>);

    it.operation("uploadIcon", served<&AppNotices::uploadIcon>);
    it.operation("uploadIconServerSucceed", served<&AppNotices::uploadIconServerSucceed>);
    it.operation("uploadIconServerError", served<&AppNotices::uploadIconServerError>);
    it.operation("choiceUploadIconError", served<&AppNotices::choiceUploadIconError>);
    it.operation("gcloidVoiceJoinRoom", served<&AppNotices::gcloidVoiceJoinRoom>);
    it.operation("gcloidVoiceQuitRoom", served<&AppNotices::gcloidVoiceQuitRoom>);
    it.operation("gcloidVoiceChangeRoom", served<&AppNotices::gcloidVoiceChangeRoom>);
    it.operation("gcloidVoiceMemberVoice", served<&AppNotices::gcloidVoiceMemberVoice>);
    it.operation("saveButtonState", +[](GameMain&) { setTutorial(true); });
    it.operation("recoverButtonState", +[](GameMain&) { setTutorial(false); });

    it.operation("recPlatType", +[](GameMain&) { return DorvoVer::platType; });
    it.operation("ssetPlatType", +[](GameMain&, std::int32_t type) { DorvoVer::platType = type; });
    // Sets nothing in spite of its name: it answers whether the given version equals that of the
    // program.
    it.operation("setLuaVersion", +[](GameMain&, std::int32_t version) { return version == DorvoVer::luaVersion(); });
    it.operation("getLuaPath", served<&getLuaPath>);
    it.operation("getRegisterCodeBool", +[](GameMain&) { return DorvoLuaBinder::flag1; });
    it.operation("changeCDN", served<&changeCDN>);
    it.operation("getGameSocket", +[](GameMain&) { return DorvoCore::mainSocketManager; });
    it.operation("getChatSocket", +[](GameMain&) { return DorvoCore::chatSocketManager; });
    it.operation("removeAllCache", +[](GameMain&) { Loading::removeAllCache(); });
    it.operation("quitGame", +[](GameMain&) { World::quit(); });
    // Accepts the call and does nothing, like laterGPS after it.
    it.operation("restartGame", +[](GameMain&) {});
    it.operation("laterGPS", +[](GameMain&) {});  // there is no provider of places that could be asked

    it.variable("s_UIRootStart", &GameMain::s_UIRootStart);
    it.variable("s_StartupManagerStart", &GameMain::s_StartupManagerStart);
    it.variable("s_GameMainStart", &GameMain::s_GameMainStart);
    // This name and the next two lead to variables of other classes, so a script that sets one
    // changes it for the whole app. recPlatType and ssetPlatType above use the same variable as
    // platType.
    it.variable("platType", &DorvoVer::platType);
    it.variable("InitLuased", &DorvoEngConfig::scriptsStarted);
    it.variable("flag6", &SceneRays::stopAtUI);
    it.variable("s_GameMain", &GameMain::s_GameMain);
    it.variable("touchUI", &AppPanels::touchUI);
    it.variable("arKey", &AppPanels::arKey);
    it.property("North", &GameMain::North);
    it.property("East", &GameMain::East);
    it.property("scaleTextureType", &GameMain::scaleTextureType);
    // Setting it replaces the SDK that other code reads, such as AppPanels::startAR() when it has
    // no key.
    it.property(
        "m_Sdk", +[](GameMain&) { return SDK::instance; }, +[](GameMain&, Ref<SDK> sdk) { SDK::instance = sdk; });
    it.property(
        "m_crashReport", +[](GameMain&) { return CrashReporter::isWanted; },
        +[](GameMain&, bool wanted) { CrashReporter::isWanted = wanted; });
    it.field("protocol", &GameMain::protocol);
    it.field("privacy", &GameMain::privacy);
    // Two names for one member: what is written under either is read under both.
    serveProperty<stage, &SceneStage::bRealTimeShadowCamera>(it, "_bRealTimeShadowCamera");
    serveProperty<stage, &SceneStage::bRealTimeShadowCamera>(it, "bRealTimeShadowCamera");
    it.property("m_sceneGO", &GameMain::m_sceneGO);
    it.property("enterGameAfterLoadDenglu", &GameMain::enterGameAfterLoadDenglu);
    it.property("isGetNE", &GameMain::isGetNE);
    // The name with the underscore writes the member directly, while bShadow passes a new value to
    // setShadow(). Both read the same member.
    serveProperty<stage, &SceneStage::bShadow>(it, "_bShadow");
    it.property("bShadow", +[](GameMain& self) { return self.stage.bShadow; }, served<stage, &SceneStage::setShadow>);
    it.property("flag55", &GameMain::flag55);
    // Scripts may put another object here or clear it. createVoiceChat() uses what it finds and
    // makes a new one when this is empty, as getVideo() does with gameVideoObj.
    serveProperty<panels, &AppPanels::voiceChat>(it, "m_VoiceChatManager");
    serveProperty<panels, &AppPanels::repairPanel>(it, "gameuiPanel");
    serveProperty<panels, &AppPanels::videoPanel>(it, "gameVideoObj");
    it.property("_OriginalTexture", &GameMain::originalTexture);
    it.takeAnyNumber({"setUILoadingProgress", "cameraRaycastHit3", "cameraRaycastAllHit", "cameraRaycastAllHit2"});
}
DORVO_CLASS(GameMain);

}  // namespace dorvo
