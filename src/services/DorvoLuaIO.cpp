/*
 * Offers scripts one set of static functions for sockets, app events, text files, switches, scene
 * helpers, reports and the phone's SDK. `describe` registers them, next to small lambdas and
 * functions of other classes. The functions hold little state of their own and pass calls on to
 * shared objects; where such an object is checked for and missing, the call does nothing or gives
 * an empty answer. Chat texts go through a writer thread, which readers ask before they look at
 * the disk. Behaviour and error reports fill the fields of a shared collector first and then call
 * its Report.
 */
#include "services/DorvoLuaIO.h"

#include "app/DorvoGame.h"
#include "app/GameModelLocator.h"
#include "base/DorvoIO.h"
#include "base/SharedObject.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "core/GC.h"
#include "core/WriteLog.h"
#include "core/threads/ThreadManager.h"
#include "diagnostics/ProfilerPanel.h"
#include "diagnostics/ProfilerUpload.h"
#include "effects/filters/DepthOfField.h"
#include "engine/animation/Animator.h"
#include "engine/assets/AssetPackage.h"
#include "engine/data/Compression.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/platform/Application.h"
#include "engine/platform/CrashService.h"
#include "engine/script/ScriptFunction.h"
#include "engine/sound/SoundSource.h"
#include "engine/text/Font.h"
#include "engine/time/Clock.h"
#include "engine/tween/Tween.h"
#include "engine/ui/events/EventSystem.h"
#include "media/DorvoSound.h"
#include "net/SendHttpThread.h"
#include "net/messages/ByteArray.h"
#include "net/routing/ServerCodeCollection.h"
#include "net/routing/ServerCodeProxy.h"
#include "net/socket/DorvoSocketManager.h"
#include "net/socket/SocketFacade.h"
#include "resources/BundleLoadQueue.h"
#include "resources/ResManager.h"
#include "resources/ResTempData.h"
#include "scene/controls/MouseOrbit.h"
#include "scene/controls/MouseScale.h"
#include "script/DorvoLuaBinderOne.h"
#include "sdk/CollectionManager.h"
#include "sdk/SDK.h"
#include "sdk/SDKEventManager.h"
#include "sdk/account/SimpleSDKObject.h"
#include "services/NetUtils.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoUITools.h"
#include "ui/GuiTools.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/atlases/GuiStatistics.h"
#include "ui/atlases/UIAtlas.h"
#include "ui/widgets/chat/ChatFaceManager.h"
#include "ui/widgets/lists/DorvoContainerCompItem.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

constexpr const char* startRecordKey = "game_start_report";
// Starting at 0 means that such a report is also held back during frames 0 to 4.
std::int64_t reportFrame = 0;  // of the last report without a scene

constinit Ref<SceneObject> mouseControl;   // made when a script first asks for a control
constinit Ref<DepthOfField> depthOfField;  // asking again must not switch it off

/// The file of a text by its plain name. Scripts choose the name, so it must not lead out of its folder.
std::string textFile(const char* folder, const std::string& name) {
    // "player12" passes and becomes "player12.txt" in the folder, while "../player12" throws. The
    // colon is refused as well because on Windows it can name a drive.
    if (name.empty() || name == "." || name.find("..") != name.npos || name.find_first_of("/\\:") != name.npos)
        throw ArgumentError("'" + name + "' is no plain file name");
    return CacheFolder::path + folder + name + ".txt";
}

// Every std::exception ends in an empty text, so the script can't tell a missing file from one
// that doesn't unpack.
std::string readText(const char* what, const char* folder, const std::string& name) {
    try {
        std::string path = textFile(folder, name);
        // A chat text may still wait in the writer thread. Asking there first lets a read that
        // directly follows writeChatLog see the new text instead of the old file. There is no
        // writer to ask until one has been started.
        if (const Ref<WriteChatLogThread>& writer = ThreadManager::Instance()->writeLogThread3)
            if (std::optional<std::string> text = writer->unwritten(path)) return *text;
        if (!Files::exists(path)) return "";
        DorvoDebug::Log(what, path);
        // The files hold gzip data, the form that writeTxtLog gives them; plain text in such a
        // file isn't returned.
        Bytes text = compression::gunzip(Files::readText(path));
        return {text.begin(), text.end()};
    } catch (const std::exception& error) {
        DorvoDebug::LogWarning(error.what());
        return "";
    }
}

/// Hands a message to a connection; one that can't be sent now is used again for the next.
bool send(const Ref<DorvoSocketManager>& manager, const Ref<DorvoSocketSendDataProxy>& message) {
    if (manager && manager->isConneted()) return manager->sendDataProxy(message);
    // The message is given up here too, so a caller must not touch it after a false result or send
    // it a second time.
    DorvoSocketManager::recycle(message);
    return false;
}

using Collectors = Tolvane::CollectionManager;

/// The desktop poses as the phone that its login was chosen for.
Tolvane::PCUseSDKType desktopKind() {
    // Any platType other than 2 counts as IOS.
    return DorvoVer::platType == 2 ? Tolvane::PCUseSDKType::Android : Tolvane::PCUseSDKType::IOS;
}

}  // namespace

bool DorvoLuaIO::renderSort_flag = true;
float DorvoLuaIO::startLoadTime = 0;
bool DorvoLuaIO::flag6 = false;
std::string DorvoLuaIO::profilerLuaStr;
std::int32_t DorvoLuaIO::loadServerListError = 1;
constinit Ref<Font> DorvoLuaIO::sysFont;
bool DorvoLuaIO::DorvoImage_b1 = true;
std::string DorvoLuaIO::playerName;
bool DorvoLuaIO::isFirstInstall = false;
bool DorvoLuaIO::isUIFixBool = false;
// While this is on, setLaterDisposeResBool can only store false.
bool DorvoLuaIO::laterDisposeResBool_f = false;
bool DorvoLuaIO::loadNoAsync = false;
bool DorvoLuaIO::loadABNoAsync = false;
bool DorvoLuaIO::effect_sound_enabled = true;
// Counts the calls that scripts make to `record1`.
std::int32_t DorvoLuaIO::record1_tot = 0;
std::int32_t DorvoLuaIO::scroll_update_n = 5;
// While this is true, SDK_init starts nothing.
bool DorvoLuaIO::sdkInited = false;

// Messages -----------------------------------------------------------------------------------------------------------

Ref<DorvoSocketReceiveDataProxy> DorvoLuaIO::createSocketReceiveDataProxy(ByteArray& buffer) {
    return ServerCodeProxy::createSocketReceiveDataProxy(buffer);
}
bool DorvoLuaIO::sendMainSocketDataProxy(const Ref<DorvoSocketSendDataProxy>& message) {
    return send(GameSocket::Instance().getGameSocket(), message);
}
bool DorvoLuaIO::sendChatSocketDataProxy(const Ref<DorvoSocketSendDataProxy>& message) {
    return send(ChatSocket::Instance().getChatSocket(), message);
}
void DorvoLuaIO::setGameSocketKey(const Bytes& key) {
    // Without a game socket the key is dropped, not kept for later, so it has to be set once the
    // socket exists. The same holds for the switch below.
    if (const Ref<DorvoSocketManager>& game = GameSocket::Instance().getGameSocket()) game->setKey(key);
}
void DorvoLuaIO::setGameIsSocketKey(std::int32_t on) {
    if (const Ref<DorvoSocketManager>& game = GameSocket::Instance().getGameSocket()) game->setOenKey(on);
}

// App events ---------------------------------------------------------------------------------------------------------

void DorvoLuaIO::listenerAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback,
                                  const std::string& sign) {
    // A listener that is added while there is no game is lost without a message, and has to be
    // added again once there is one.
    if (DorvoCore::game) DorvoCore::game->addEventListener(name, callback, sign);
}
void DorvoLuaIO::listenerAppEvent(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    // The same for a listener that is known by a proxy number instead of a callback.
    if (DorvoCore::game) DorvoCore::game->addEventListener(name, proxyId, sign);
}
void DorvoLuaIO::removeAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback,
                                const std::string& sign) {
    if (DorvoCore::game) DorvoCore::game->removeEventListener(name, callback, sign);
}
void DorvoLuaIO::removeAppEvent(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    if (DorvoCore::game) DorvoCore::game->removeEventListener(name, proxyId, sign);
}
void DorvoLuaIO::removeAllAppEventByDomain(const std::string& owner) {
    if (DorvoCore::game) DorvoCore::game->removeAllAppEventByDomain(owner);
}
void DorvoLuaIO::sendAppEvent(DorvoEvent& event) {
    // With no game to dispatch it, the event reaches nobody and isn't kept for later.
    if (DorvoCore::game) DorvoCore::game->dispatchEvent(Ref<DorvoEvent>(&event));
}

// Texts --------------------------------------------------------------------------------------------------------------

void DorvoLuaIO::writeChatLog(const std::string& name, const std::string& text) {
    // The name is checked outside any try, so a bad one throws to the caller here, while
    // readChatLog answers it with an empty text.
    std::string path = textFile("/img/chat/", name);
    // Has to come before the use of writeLogThread3 below, which is not checked for null.
    ThreadManager::Instance()->startWriteLog3();
    // The folder is made before the text is queued, so that it is there when the writer gets to
    // the file.
    createDirectory(CacheFolder::path + "/img/chat/");
    ThreadManager::Instance()->writeLogThread3->pushLog(path, text);
    DorvoDebug::Log("writeChatLog", path);
}

void DorvoLuaIO::writeTxtLog(const std::string& name, const std::string& text) {
    std::string path = textFile("/img/txt/", name);
    createDirectory(CacheFolder::path + "/img/txt/");
    DorvoDebug::Log("writeTxtLog", path);
    try {
        // Compresses and writes on the calling thread, so unlike a chat text this one is on its
        // way to the disk before the call returns. A failure is only logged, and the caller isn't
        // told.
        Files::write(path, compression::gzip(text));
    } catch (const std::exception& error) {
        DorvoDebug::LogWarning(error.what());
    }
}

std::string DorvoLuaIO::readChatLog(const std::string& name) { return readText("readChatLog", "/img/chat/", name); }
std::string DorvoLuaIO::readTxtLog(const std::string& name) { return readText("readTxtLog", "/img/txt/", name); }

void DorvoLuaIO::createDirectory(const std::string& path) {
    try {
        DorvoIO::createDirectory(path);
    } catch (const std::exception& error) {
        // Only an error that speaks of "denied", such as "Permission denied", is passed to the SDK
        // as a storage problem. Other errors end here, so a caller can't conclude from the return
        // that the folder exists.
        bool denied = std::string_view(error.what()).find("denied") != std::string_view::npos;
        if (denied && SDK::instance) SDK::instance->proxyErrorStorage();
    }
}

// Switches -----------------------------------------------------------------------------------------------------------

void DorvoLuaIO::enabledDebug(bool enabled) {
    DorvoDebug::Log("enabledDebug", enabled);
    DorvoDebug::enabled = enabled;
    if (ProfilerPanel::profile) ProfilerPanel::profile->setEnabled(enabled);
    // Only switching off touches the log callback; switching on again doesn't register it here.
    if (!enabled) WriteLog::unRegisterLogCallback();
}

void DorvoLuaIO::set_gc_enabled(bool enabled) {
    DorvoDebug::Log("set_gc_enabled", enabled);
    GC::gc_enabled = enabled;
}

void DorvoLuaIO::setLaterDisposeResBool(bool later) {
    DorvoDebug::Log("setLaterDisposeResBool >> ", later);
    // The blocking flag wins: with laterDisposeResBool_f on, even `true` stores false. It is read
    // only at this moment, so changing it later has no effect until the next call.
    ResManager::laterDisposeResBool = later && !laterDisposeResBool_f;
}

void DorvoLuaIO::reflashSharedobject(const std::string& roleId, const std::string& serverId) {
    const Ref<VersionListVO>& cached = DorvoCore::clientVersion;
    // Codes "A", "B" and "C" with role "7" and server "3" give "A_B_C_7_3", which keeps the stored
    // data of roles and servers apart. Changing the order or the underscores would lead to other
    // keys than before. The client version must be loaded by then.
    SharedObject::setSharedObjectKey(cached->PRODUCTCODE + "_" + cached->PC + "_" + cached->SSF + "_" + roleId + "_" +
                                     serverId);
}

void DorvoLuaIO::setCurrentScene(const std::string& scene) {
    DorvoEngConfig::currentScene = scene;
    // Clears up only when no tween is playing, so that a change of scene doesn't cut off one in
    // motion.
    if (!Tween::isAnyPlaying()) Tween::killAll();
}

// Scenes and UI ------------------------------------------------------------------------------------------------------

std::string DorvoLuaIO::GetCurrentHierarchy() {
    // The selected UI object goes first; the one under the pointer is asked for only when nothing
    // is selected. Double quotes are taken out of the resulting path.
    Ref<SceneObject> object = EventSystem::selected();
    if (!object) object = DorvoInputManager::OnePointColliderObject();
    std::string path = GuiTools::GetHierarchy(object);
    std::erase(path, '"');
    return path;
}

Ref<Sprite> DorvoLuaIO::getSpite(const std::string& reference) {
    // The last dot splits the reference: "ui.common.ok" asks the atlas "ui.common" for the sprite
    // "ok". Without a dot the whole text is taken as the name of the atlas, and the answer is null
    // even if there is such an atlas.
    std::size_t dot = reference.rfind('.');
    Ref<UIAtlas> atlas = DorvoThemeManager::getAtlas(reference.substr(0, dot));
    return atlas && dot != reference.npos ? atlas->getSprite(reference.substr(dot + 1)) : nullptr;
}

Ref<DorvoSound> DorvoLuaIO::addAudioSource() {
    Ref<SceneObject> object = SceneObject::make();
    // Each call makes a new object. Without soundObj it gets no parent here, but it still works as
    // a source.
    if (DorvoCore::soundObj) DorvoUITools::addChild(object, Ref<Transform>(&DorvoCore::soundObj->transform()), true);
    Ref<DorvoSound> sound = object->add<DorvoSound>();
    // The source sits on the same object as its wrapper, which has to be told about it before a
    // script uses the sound.
    sound->audioSc = object->add<SoundSource>();
    return sound;
}

Ref<MouseScale> DorvoLuaIO::addMouseScale() {
    if (!mouseControl) {
        mouseControl = SceneObject::make("mouseControl");
        // Drops the static reference at the end, so that it doesn't outlive the engine's objects.
        // It is registered only when the object is made.
        atEnd([] { mouseControl = nullptr; });
    }
    // Asking again gives the control that is already there, never a second one.
    if (auto* there = mouseControl->get<MouseScale>()) return Ref<MouseScale>(there);
    return mouseControl->add<MouseScale>();
}

Ref<MouseOrbit> DorvoLuaIO::addMouseOrbit() {
    if (!DorvoCore::battleMiddleCam) return nullptr;
    SceneObject& camera = DorvoCore::battleMiddleCam->sceneObject();
    if (auto* there = camera.get<MouseOrbit>()) return Ref<MouseOrbit>(there);
    Ref<MouseOrbit> orbit = camera.add<MouseOrbit>();
    // Only a new control is switched off; one that was found on the camera comes back in whatever
    // state it is.
    orbit->setEnabled(false);
    return orbit;
}

Ref<DepthOfField> DorvoLuaIO::addDepthOfField() {
    // Once the effect is known, it comes back unchanged. Without the camera the answer is null and
    // nothing is remembered, so a later call tries again.
    if (depthOfField || !DorvoCore::battleMiddleCam) return depthOfField;
    SceneObject& camera = DorvoCore::battleMiddleCam->sceneObject();
    depthOfField = camera.get<DepthOfField>();
    // An effect that was already on the camera is switched off the first time it is asked for; an
    // added one keeps the state it starts with.
    if (depthOfField)
        depthOfField->setEnabled(false);
    else
        depthOfField = camera.add<DepthOfField>();
    atEnd([] { depthOfField = nullptr; });
    return depthOfField;
}

Ref<SceneObject> DorvoLuaIO::getBundle(const Ref<ResTempData>& request) {
    Ref<ResData> resource = ResManager::getRes(request);
    if (!resource) return nullptr;
    // The shared object goes first, and the asset is loaded from only when there is none.
    Ref<Object> source = resource->shared(*request);
    if (!source && resource->getAsset()) source = resource->getAsset()->load<Object>(request->assetId);
    Ref<SceneObject> original = as<SceneObject>(source);
    // The caller gets a copy of its own, so changing or destroying it leaves the original as it
    // was. Anything that isn't a SceneObject gives null.
    return original ? original->copy() : nullptr;
}

// Reports ------------------------------------------------------------------------------------------------------------

void DorvoLuaIO::report(const std::string& serverId, const std::string& roleId, const std::string& location,
                        const std::string& scene, const std::string& bigStep, const std::string& smallStep) {
    // After a report without a scene at frame 100, further ones up to frame 104 are dropped and
    // one at 105 passes. Reports with a scene are neither held back nor do they move the mark.
    if (scene.empty()) {
        if (Clock::frame() - reportFrame < 5) return;
        reportFrame = Clock::frame();
    }
    // The sender has to be started before sendHttp is used below.
    ThreadManager::Instance()->startSendHttp();
    DorvoDebug::Log("++++", location);
    ThreadManager::Instance()->sendHttp->pushLog({
        {"m", "clientClick"},
        {"productId", DorvoCore::packclientVersion->PRODUCTID},
        {"serverId", serverId},
        {"roleId", roleId},
        {"location", location},
        {"scene", scene},
        {"bStep", bigStep},
        {"sStep", smallStep},
        {"url", DorvoCore::httpVersion->crash_domain + "/report/gam/gather.do"},
        {"submitType", "post"},
    });
}

// Reports each step of the start once for a version. With "1.2@1,3" stored and version 1.2, step 3
// is skipped, while step 5 is reported and leaves "1.2@1,3,5". Under version 1.3, step 3 is
// reported again and leaves "1.3@3".
void DorvoLuaIO::gameStartReport(std::int32_t step) {
    // The version, "@", and the steps that were reported for it.
    std::string record = Preferences::getText(startRecordKey), text = std::to_string(step);
    std::size_t at = record.find('@');
    // A record without "@", such as the empty one of a first start, counts as that of another
    // version without any steps.
    std::string storedVersion = at == record.npos ? "-1" : record.substr(0, at);
    std::string steps = at == record.npos ? "" : record.substr(at + 1);

    std::string version = Tolvane::SDKEventManager::GetVersionName();
    if (version.empty()) {
        DorvoDebug::Log("=== gameStartReport ===", " SDKEventManager.GetVersionName() is empty string.");
        // Without a version there is nothing to file the step under, so it is reported each time
        // and the record stays as it is.
        Collectors::StartupCollection().Report(step);
        return;
    }
    // Steps of another version don't count, and the write below replaces them.
    if (storedVersion != version) steps.clear();
    // The commas on both sides make the search match whole numbers only: step 1 is not found in
    // ",11,12,".
    if (("," + steps + ",").find("," + text + ",") != std::string::npos) {
        DorvoDebug::Log("=== gameStartReport ===", " ", text, " has been reported.");
        return;
    }
    Collectors::StartupCollection().Report(step);
    // Written after the collector was called, whether or not its switch let the step out.
    Preferences::setText(startRecordKey, version + "@" + (steps.empty() ? "" : steps + ",") + text);
}

void DorvoLuaIO::gameNetworkExceptionReport(std::int32_t code, const std::string& info, const std::string& url) {
    // The log gets the text and the address only through the `secrets` helpers, while the
    // collector gets both unchanged. Keep it so when adding values here.
    DorvoDebug::Log("=== gameNetworkExceptionReport ===", " errorCode : ", code,
                    " errorInfo : ", secrets::lengthOf(info), " errorUrl : ", secrets::address(url));
    // The collector is shared, hence the reference. Its fields have to be set before Report, which
    // reads them and empties them after sending.
    auto& collector = Collectors::ExceptionCollection();
    collector.ErrorCode = code;
    collector.ErrorInfo = info;
    collector.ErrorUrl = url;
    collector.Report();
}

void DorvoLuaIO::gameGameBehaviourExceptionReport(const std::string& type, std::int32_t code, const std::string& url,
                                                  const std::string& info, const std::string& extra) {
    // The info and the extra text are left out of the log and go to the collector only.
    DorvoDebug::Log("=== gameGameBehaviourExceptionReport ===", " exceptionType : ", type, " errorCode : ", code,
                    " errorUrl : ", secrets::address(url));
    // All four fields are overwritten on each call, so none keeps a value from an earlier report.
    // The type is no field but an argument of Report.
    auto& collector = Collectors::GameBehaviourExceptionCollection();
    collector.ErrorCode = code;
    collector.ErrorUrl = url;
    collector.ErrorInfo = info;
    collector.ExtraParam = extra;
    collector.Report(type);
}

void DorvoLuaIO::gameCustomBehaviourReport(std::int32_t event, const std::string& funnel, const std::string& extra,
                                           const std::string& module, const std::string& button) {
    DorvoDebug::Log("=== gameCustomBehaviourReport ===", " eventId : ", event, " funmelId : ", funnel);
    // The event and the funnel go along as arguments; the other three values have to be in their
    // fields before Report is called.
    auto& collector = Collectors::GameBehaviourCustomCollection();
    collector.ButtonId = button;
    collector.ModuleId = module;
    collector.ExtraParam = extra;
    collector.Report(event, funnel);
}

void DorvoLuaIO::gameFullBehaviourReport(std::int32_t event, const std::string& module, const std::string& button,
                                         const std::string& extra) {
    DorvoDebug::Log("=== gameFullBehaviourReport ===", " eventId : ", event, " moduleId : ", module);
    // Works like the custom report above, but without a funnel.
    auto& collector = Collectors::GameBehaviourFullCollection();
    collector.ModuleId = module;
    collector.ButtonId = button;
    collector.ExtraParam = extra;
    collector.Report(event);
}

void DorvoLuaIO::crashReport(const std::string& text) {
    // One text fills all three parts of the crash report. With the switch off, nothing is sent.
    if (DorvoDebug::crashReport) CrashService::report(text, text, text);
}

// The phone's SDK ----------------------------------------------------------------------------------------------------

bool DorvoLuaIO::IsApppInReview() {
    // Asks the remote version data about the app's own version. Neither is checked for null, so
    // both have to be loaded before a script calls this or one of the two functions below.
    const std::string& version = DorvoCore::clientVersion->APPVERSION;
    DorvoDebug::Log("IsApppInReview", DorvoCore::httpVersion->sh_version_list, version);
    return DorvoCore::httpVersion->IsApppInReview(version);
}
// The flag alone changes nothing: it counts only while the app is in review. The next function
// follows the same rule.
bool DorvoLuaIO::IsDelayInitSDK() { return IsApppInReview() && DorvoVer::bIsDelayInitSDK; }
bool DorvoLuaIO::IsSkipDownloadPatches() { return IsApppInReview() && DorvoVer::bIsSkipDownloadPatches; }

void DorvoLuaIO::InitSDK() {
    // Passed on as text, and "1" only for an iPhone in review. The phone is tested first, so other
    // devices don't ask for the review state at all.
    std::string review = ToolUtils::isIphone() && IsApppInReview() ? "1" : "0";
    const Ref<VersionListVO>& remote = DorvoCore::httpVersion;
    if (SDK::instance)
        SDK::instance->ProxyInit(review, remote->open_https, remote->review_open_state,
                                 std::to_string(remote->toolbar_type));
}

void DorvoLuaIO::SDK_init() {
    // Both conditions are needed: a login from the PC and an SDK that isn't marked as ready yet.
    if (!sdkInited && DorvoVer::loginSDKfromPC()) Tolvane::SimpleSDKObject::StartInit(desktopKind());
}

void DorvoLuaIO::loginSDK(const std::string& account, const std::string& password) {
    // Account and password have to be in place before StartLogin, which takes neither. They are
    // stored even when no login is started here.
    Tolvane::SimpleSDKObject::setPassport(account);
    Tolvane::SimpleSDKObject::setPassword(password);
    if (DorvoVer::loginSDKfromPC()) Tolvane::SimpleSDKObject::StartLogin(desktopKind());
}

float DorvoLuaIO::freeDiskSpace() {
    // This is 1 / 1024, so multiplying by it twice divides by 1048576.
    constexpr float kilo = 0.0009765625f;
    // Where there is no phone or no SDK to ask, a fixed 10000 takes the place of a reading, so
    // callers see plenty of room.
    if (!ToolUtils::isPhone() || !SDK::instance) return 10000;
    double free = SDK::instance->freeDiskSpace(true);
    // The two kinds of phone answer in different units. On an iPhone 3221225472 becomes 3072,
    // elsewhere 3 becomes 3072.
    return ToolUtils::isIphone() ? static_cast<float>(free) * kilo * kilo : static_cast<float>(free * 1024);
}

void DorvoLuaIO::setLang(const std::string& language) {
    DorvoDebug::Log("setLang", language);
    // A language other than these two is logged and changes nothing; the comparison is exact, so
    // "EN" is refused too.
    if (language != "cn" && language != "en")
        return log::information("DorvoLuaIO setLang param is error. strLanguage : " + language);
    // The SDK and the game are told together, so that they don't end up in different languages.
    Tolvane::SDKEventManager::SetLanguage(language);
    DorvoVer::setLang(language);
}

// The texts are the names that scripts use, so renaming one breaks its callers, while the function
// behind it may be renamed freely.
void DorvoLuaIO::describe(ClassOf<DorvoLuaIO>& it) {
    using Callback = DorvoEvent::EventCallback;
    it.extends<Object>();
    it.constructor();
    it.function("addIgnoreLuaBind", &DorvoLuaBinderOne::addIgnoreLuaBind);
    it.function("registerCode", &DorvoLuaBinderOne::registerCode);

    it.function("getSocketSendDataProxy", &DorvoSocketManager::getSocketSendData);
    it.function("createSocketReceiveDataProxy", &createSocketReceiveDataProxy);
    it.function("sendMainSocketDataProxy", &sendMainSocketDataProxy);
    it.function("sendChatSocketDataProxy", &sendChatSocketDataProxy);
    // A script hands over a plain value, which is turned into a table here before the collection
    // gets it.
    it.function(
        "addServerInterfaceLua", +[](Value table, std::string name) {
            ServerCodeCollection::addServerInterfaceLua(table.as<ScriptTable>(), name);
        });
    it.function(
        "addParserServerCodeLua", +[](Value table, std::string name) {
            ServerCodeCollection::addParserServerCodeLua(table.as<ScriptTable>(), name);
        });
    // The socket functions are members of a single instance, so a lambda fetches that instance at
    // each call.
    it.function(
        "connectGameSocket",
        +[](std::string host, std::int32_t port) { GameSocket::Instance().connectGameSocket(host, port); });
    it.function("closeGameSocket", +[] { GameSocket::Instance().closeGameSocket(); });
    it.function("disposeGameSocket", +[] { GameSocket::Instance().disposeGameSocket(); });
    it.function("isGameSocketConnect", +[] { return GameSocket::Instance().isGameSocketConnect(); });
    it.function(
        "connectChatSocket",
        +[](std::string host, std::int32_t port) { ChatSocket::Instance().connectChatSocket(host, port); });
    it.function("closeChatSocket", +[] { ChatSocket::Instance().closeChatSocket(); });
    it.function("disposeChatSocket", +[] { ChatSocket::Instance().disposeChatSocket(); });
    it.function("isChatSocketConnect", +[] { return ChatSocket::Instance().isChatSocketConnect(); });
    it.function("setGameSocketKey", &setGameSocketKey);
    it.function("setGameIsSocketKey", &setGameIsSocketKey);
    it.function(
        "getReceiveSocketDataCommand", +[] { return GameModelLocator::Instance()->getReceiveSocketDataCommand(); });

    // Two functions share this name, one for a callback and one for a proxy number. The cast
    // chooses which of them is meant, as a bare `&listenerAppEvent` would be ambiguous.
    it.function("listenerAppEvent",
                static_cast<void (*)(const std::string&, const Callback&, const std::string&)>(&listenerAppEvent));
    it.function("listenerAppEvent",
                static_cast<void (*)(const std::string&, std::int32_t, const std::string&)>(&listenerAppEvent));
    it.function("removeAppEvent",
                static_cast<void (*)(const std::string&, const Callback&, const std::string&)>(&removeAppEvent));
    it.function("removeAppEvent",
                static_cast<void (*)(const std::string&, std::int32_t, const std::string&)>(&removeAppEvent));
    it.function("removeAllAppEventByDomain", &removeAllAppEventByDomain);
    it.function("sendAppEvent", &sendAppEvent);

    it.function("writeChatLog", &writeChatLog);
    it.function("readChatLog", &readChatLog);
    it.function("writeTxtLog", &writeTxtLog);
    it.function("readTxtLog", &readTxtLog);
    it.function("createDirectory", &createDirectory);
    it.function("uploadLog", +[] { NetUtils::uploadLog(false); });
    it.function("enabledDebug", &enabledDebug);
    it.function("set_gc_enabled", &set_gc_enabled);

    it.function("setResV", +[](std::string folder) { DorvoVer::res_v = folder; });
    it.function("setClearMemSpeed", +[](std::int32_t count) { DorvoCore::_clearMemSpeed = count; });
    it.function("setLaterDisposeResBool", &setLaterDisposeResBool);
    it.function("reflashSharedobject", &reflashSharedobject);
    it.function("getSharedobjectKey", +[] { return std::string(SharedObject::sharedObjectKey()); });
    it.function("setTouchEnabled", +[](bool enabled) { DorvoGame::touchEnabled = enabled; });
    it.function("getLoginUrl", +[] { return DorvoServices::loginURL; });
    it.function("setCurrentScene", &setCurrentScene);
    // Sets the same flag that scripts also reach below as the variable `loadNoAsync`.
    it.function("forceLoad_noAsync", +[](bool on) { loadNoAsync = on; });
    it.function("setBundleLoad", +[](bool on) { BundleLoadQueue::immCall = on; });
    // The second argument is accepted but has no effect.
    it.function("setSoundEnabled", +[](bool enabled, bool) { effect_sound_enabled = enabled; });
    it.function("record1", +[] { ++record1_tot; });
    it.function("setUpdateTotal", &DorvoCompRenderQueue::setUpdateTotal);

    it.function("addCommonAtlas", static_cast<void (*)(const std::string&)>(&GuiStatistics::addCommonAtlas));
    it.function("registerScene", &ResManager::registerScene);
    it.function("unRegsterScene", &ResManager::unRegsterScene);
    it.function("GetHierarchy", &GuiTools::GetHierarchy);
    it.function("GetCurrentHierarchy", &GetCurrentHierarchy);
    it.function("getAtlas", &DorvoThemeManager::getAtlas);
    it.function("getSpite", &getSpite);
    // Without a ProfilerUpload the message is dropped.
    it.function(
        "sendProfilerMsg", +[](std::int32_t type, std::string text) {
            if (ProfilerUpload::instance) ProfilerUpload::instance->sendMsg(type, text);
        });
    // Does nothing on devices other than a PC.
    it.function(
        "copyToClipbroad", +[](std::string text) {
            if (ToolUtils::isPC()) Application::setClipboard(text);
        });
    it.function("addAudioSource", &addAudioSource);
    it.function("addMouseScale", &addMouseScale);
    it.function("addMouseOrbit", &addMouseOrbit);
    it.function("getAnimClip", +[](Animator& animator) { return animator.clips(); });
    it.function("addDepthOfField", &addDepthOfField);
    it.function("getBundle", &getBundle);
    it.function("setFace", &ChatFaceManager::setFace);
    it.function("removeAllCompItewByScene", &DorvoContainerCompItem::removeAllByScene);

    it.function("report", &report);
    it.function("gameStartReport", &gameStartReport);
    it.function("gameNetworkExceptionReport", &gameNetworkExceptionReport);
    it.function("gameGameBehaviourExceptionReport", &gameGameBehaviourExceptionReport);
    it.function("gameCustomBehaviourReport", &gameCustomBehaviourReport);
    it.function("gameFullBehaviourReport", &gameFullBehaviourReport);
    // Scripts may report clicks before the page switch is on, because the collector keeps them
    // until then.
    it.function(
        "pageCollectionReport",
        +[](std::string page, std::string button) { Collectors::pageCollection().Report(page, button); });
    it.function("crashReport", &crashReport);

    it.function("IsApppInReview", &IsApppInReview);
    it.function("IsDelayInitSDK", &IsDelayInitSDK);
    it.function("IsSkipDownloadPatches", &IsSkipDownloadPatches);
    it.function("InitSDK", &InitSDK);
    it.function("SDK_init", &SDK_init);
    it.function("loginSDK", &loginSDK);
    // The rectangle is accepted and ignored; without an SDK nothing opens.
    it.function(
        "openURL", +[](std::string url, Rect) {
            if (SDK::instance) SDK::instance->openUrl(url, "", "", "", "", true);
        });
    // Scripts can call this, but it does nothing.
    it.function("stopURL", +[] {});
    it.function("SetRoleRealNameAuth", &Tolvane::SDKEventManager::SetRoleRealNameAuth);
    it.function("getSDKLanguage", &DorvoVer::getSDKLanguage);
    it.function("GetCurrAppVersion", +[] { return DorvoCore::clientVersion->APPVERSION; });
    it.function("freeDiskSpace", &freeDiskSpace);
    it.function("setLang", &setLang);
    it.function("getLang", &DorvoVer::getLang);

    // Variables are registered by address, so scripts read and change the very values that the C++
    // code uses.
    it.variable("renderSort_flag", &renderSort_flag);
    it.variable("startLoadTime", &startLoadTime);
    it.variable("flag6", &flag6);
    it.variable("profilerLuaStr", &profilerLuaStr);
    it.variable("loadServerListError", &loadServerListError);
    it.variable("sysFont", &sysFont);
    it.variable("DorvoImage_b1", &DorvoImage_b1);
    it.variable("playerName", &playerName);
    it.variable("isFirstInstall", &isFirstInstall);
    it.variable("isUIFixBool", &isUIFixBool);
    it.variable("laterDisposeResBool_f", &laterDisposeResBool_f);
    it.variable("loadNoAsync", &loadNoAsync);
    it.variable("loadABNoAsync", &loadABNoAsync);
    it.variable("effect_sound_enabled", &effect_sound_enabled);
    it.variable("record1_tot", &record1_tot);
    it.variable("scroll_update_n", &scroll_update_n);
    // A script that sets this to true keeps later SDK_init calls from starting anything.
    it.variable("sdkInited", &sdkInited);
}
DORVO_CLASS(DorvoLuaIO);

}  // namespace dorvo
