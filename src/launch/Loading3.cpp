/*
 * Brings the launch from the local files to a started SDK. It reads the packaged record, then the
 * cached one or, on a first install, has Loading2 fill the cache; both ways meet in
 * loadHttpVersion(). Requests to the mirrors race there, and the first readable answer leads to
 * ParserXML2(), which checks the cache against the app. Faults in the local records go back
 * through _restartGame(), faults of the network through repeated attempts and then a question to
 * the player. The records in DorvoCore carry the results from step to step, so their order
 * matters.
 */
#include "launch/Loading3.h"

#include <algorithm>

#include "app/GameuiPanel.h"
#include "base/SharedObject.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoLang.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "core/DorvoEventEnum.h"
#include "diagnostics/CrashReporter.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "launch/Loading.h"
#include "launch/Loading2.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResManager.h"
#include "resources/loading/Decoding.h"
#include "sdk/CollectionContants.h"
#include "sdk/SDK.h"
#include "sdk/SDKEventManager.h"
#include "sdk/StartupContants.h"
#include "services/DorvoLuaIO.h"
#include "update/VersionControl.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using Steps = Tolvane::StartupContants;

// The first covers a whole attempt with its mirrors together; the second begins anew with each
// start of the SDK.
constexpr float mirrorPatience = 15, sdkPatience = 15;  // seconds
constexpr std::int32_t silentRepeats = 3;               // of an attempt or a restart, before the player is asked
constexpr std::int32_t net_first_request = Tolvane::NetBehaviourExceptionContants::net_first_request;

/// Whether a record takes a text. Why not is logged.
bool reads(VersionListVO& record, bool (VersionListVO::*parse)(const std::string&), const std::string& text) {
    // A parser may refuse by returning false or by throwing; callers see false in both cases.
    try {
        return (record.*parse)(text);
    } catch (const std::exception& error) {
        if (ToolUtils::isEditor())
            log::exception("the configuration", error);
        else
            DorvoDebug::LogWarning("the configuration can't be read", error.what());
        return false;
    }
}

std::vector<std::string> mirrors() {
    std::vector<std::string> all = DorvoCore::packclientVersion->clientConf_a.value_or(std::vector<std::string>());
    // An empty entry would give an address without a host, and in takeMirror() it would match
    // whatever address has answered.
    std::erase(all, "");
    return all;
}

/// The package with which the cache says it is up to date.
bool lacksLastPackage() {
    const std::int32_t last = DorvoCore::clientVersion->res_v;
    // The app's own version names the folder, as in Loading1::packageFolder().
    const std::string folder = DorvoServices::cacheFold + "/update/" + DorvoCore::packclientVersion->APPVERSION + "/";
    const std::string file = std::to_string(last) + ".pkg";
    // With 12 as the last number, "12.pkg" or "0_12.pkg" is enough. 0 means that no package is
    // expected.
    return last > 0 && !Files::isFile(folder + file) && !Files::isFile(folder + "0_" + file);
}

bool isCacheOfAnotherApp() {
    const std::string &cached = DorvoCore::clientVersion->APPVERSION, &own = DorvoCore::packclientVersion->APPVERSION;
    // An empty version on either side is no mismatch, so a record without one doesn't cost the
    // player the cache.
    return !cached.empty() && !own.empty() && cached != own;
}

void emptyCache() {
    Loading::removeAllCache();
    // The mark sends after_loadPackageConfig() to Loading2; without it the launch would look for
    // the configuration that was just deleted.
    Loading::markFirstInstall();
}

}  // namespace

Loading3::Loading3() : LaunchStage("Loading3") {}
Loading3::~Loading3() = default;

// The local records ---------------------------------------------------------------------------------------------------

void Loading3::init() {
    report("init");
    trace("IsTest", DorvoCore::IsTest());
    if (DorvoCore::IsTest() && !DorvoCore::testHotUpdate) emptyCache();
    // One file without the other is a filling that broke off, so what is there is thrown away as
    // well.
    if (!Files::isFile(DorvoServices::cacheFold + "/lua.zip") || !Files::isFile(VersionControl::getXMLPath())) {
        trace("loading3 init removeAll111");
        emptyCache();
    }
    reportStep(Steps::before_load_app_conf);
    DorvoLuaIO::startLoadTime = static_cast<float>(Clock::time());
    loadPackageConfig();
}

void Loading3::loadPackageConfig() {
    report("loadPackageConfig");
    after_loadPackageConfig(packagedText(DorvoServices::version));
}

void Loading3::after_loadPackageConfig(const std::string& text) {
    report("after_loadPackageConfig");
    DorvoCore::packclientVersion = create<VersionListVO>(true);
    if (!reads(*DorvoCore::packclientVersion.get(), &VersionListVO::parser, text)) return _restartGame();
    reportStep(Steps::after_load_app_conf);
    moveBar(0.1f, 0.5f);
    // Either way ends in loadHttpVersion(): Loading2 calls it when it is done, so it mustn't be
    // called here as well.
    if (Loading::isFirstInstall)
        loading().ld2->writeApkVersionToCache();
    else
        loadCacheVersion();
}

void Loading3::loadCacheVersion() {
    report("loadCacheVersion");
    onLoaderComplete2(cachedText(VersionControl::getXMLPath()));
}

void Loading3::onLoaderComplete2(const std::string& text) {
    report("onLoaderComplete2");
    trace("appConfig:", text);
    DorvoCore::clientVersion = create<VersionListVO>();
    if (!reads(*DorvoCore::clientVersion.get(), &VersionListVO::parser, text)) return _restartGame();
    moveBar(0.2f, 0.5f);
    Loading::showBB();
    afterLuaZip();
}

void Loading3::afterLuaZip() {
    report("afterLuaZip");
    // Has to come before the request: the code goes into the remote path and into the key for the
    // stored settings. Off a phone, in a test or without an SDK the packaged value stays.
    takeChannelCode();
    loadHttpVersion();
}

void Loading3::takeChannelCode() {
    if (!DorvoCore::IsTest() && ToolUtils::isPhone() && SDK::instance)
        DorvoCore::packclientVersion->PC = SDK::instance->GetChannelCode();
}

// Goes back to the very beginning with an empty cache and blank records. The next init() comes
// from a timer or from the player's button, not from within this call.
void Loading3::_restartGame() {
    report("_restartGame");
    emptyCache();
    resetValue();
    moveBar(0.01f, 0);
    DorvoCore::clientVersion = create<VersionListVO>();
    DorvoCore::packclientVersion = create<VersionListVO>(true);
    // Must be blank: loadHttpVersion() takes a record with an app version as already loaded and
    // would ask no mirror.
    DorvoCore::httpVersion = create<VersionListVO>();
    ResManager::removeByType(EngObjectEnum::TextAsset_t);
    SharedObject::remove("createRoleScene");
    // Restarts 1 to 3 go unseen after a delay of 1; the fourth makes the count 4, and the player
    // is asked.
    if (++restarts_ > silentRepeats)
        enterGameCheckNet({this, &Loading3::restartAgain});
    else
        setTimeout({this, &Loading3::later_init}, 1, "LoadingScene");
}

void Loading3::resetValue() {
    report("resetValue");
    endAttempt();  // a late answer would start a second launch
    loadClientConf_loadn = 0;
    // Left at true, it would make onLoaderComplete() ignore the answers of the new launch.
    onLoaderComplete_bool = false;
}

void Loading3::later_init(const Arguments&) {
    report("later_init");
    init();
}

bool Loading3::restartAgain(const Value&) {
    confirmWin_n = closed;
    // The player's consent buys another three silent restarts. The cache and the records were
    // already reset before the question.
    restarts_ = 0;
    init();
    return true;
}

// The mirrors ---------------------------------------------------------------------------------------------------------

void Loading3::loadHttpVersion() {
    report("loadHttpVersion");
    const std::vector<std::string> all = mirrors();
    if (DorvoCore::isTest3()) {
        // Nobody is asked. But without a host `res_url` would be "/res", and match the app's own paths.
        if (!all.empty()) DorvoServices::clientConfURL = "http://" + all.front();
        // An unreadable packaged text counts as a failed attempt and is repeated like one.
        return ParseXml(packagedText("config/clientConf")) ? ParserXML2() : onLoadError();
    }
    if (!DorvoCore::httpVersion->app_version.empty()) return ParserXML2();
    // After a time-out the old requests still run. Left alone, their failures would be counted
    // against the mirrors of the new attempt.
    endAttempt();
    // With no mirror to ask, no request would ever report back, and just the time-out would be
    // left.
    if (all.empty()) return _restartGame();

    const VersionListVO& app = *DorvoCore::packclientVersion.get();
    SharedObject::setSharedObjectKey(app.PRODUCTCODE + "_" + app.PC + "_" + app.SSF);
    // The counter, the flags and the timer are set before the first request goes out, so that an
    // early answer is counted against this attempt.
    mirrorsLeft_ = all.size();
    hasAnswer_ = hasUnreadableAnswer_ = false;
    _loadHttpVersion_n = setTimeout({this, &Loading3::_checkLoadComplete}, mirrorPatience, getReportSign());
    // The list is a copy, so it stays valid even if the packaged record is replaced meanwhile.
    for (const std::string& mirror : all) _loadHttpVersion(mirror);
}

void Loading3::_loadHttpVersion(const std::string& mirror) {
    report("_loadHttpVersion");
    Ref<DorvoLoader> loader = newLoader({this, &Loading3::onLoaderComplete}, {this, &Loading3::onLoadError2});
    // Kept from before the load, so that endAttempt() can drop it at any time.
    httploaders.push_back(loader);
    const VersionListVO& app = *DorvoCore::packclientVersion.get();
    // The codes "p", "7" and "2" give "/version/p/client/7/2/clientConf.json" after the host.
    // takeMirror() looks for the host alone, so the scheme may differ.
    const std::string url = (ToolUtils::isPhone() && !DorvoCore::isTest2() ? "https://" : "http://") + mirror +
                            "/version/" + app.PRODUCTCODE + "/client/" + app.PC + "/" + app.SSF + "/clientConf.json";
    reportStep(Steps::request_client_conf_json);
    trace("loadHttpVersion", url);
    // The extra query goes into the request only; the log and the report get the plain address.
    loader->load(textRequest(url + "?" + freshQuery()));
    GameuiPanel::addReportURL(url);
}

void Loading3::onLoaderComplete(DorvoEvent& event) {
    report("onLoaderComplete");
    Ref<DorvoLoader> loader = event.target.as<DorvoLoader>();
    const std::string text = loader->getText(), url = loader->url();
    // Another mirror has already won; this answer changes neither the address nor the record.
    if (onLoaderComplete_bool) return;
    // An answer that then proves unreadable sets the address too, but the next one with text
    // overwrites it.
    if (!text.empty()) takeMirror(url);
    if (text.empty() || !ParseXml(text)) {
        // Remembered for the attempt: once the last mirror is counted out, it is repeated at once
        // instead of waiting for the time-out.
        hasUnreadableAnswer_ = true;
        return ruleOutMirror();
    }
    onLoaderComplete_bool = true;
    // Drops the slower requests and the timer before the launch moves on, so neither can interfere
    // with the next steps.
    endAttempt();
    // The time-out's question may be open, since requests go on beneath it; the answer makes it
    // pointless.
    close(confirmWin_n);
    moveBar(0.3f, 0.5f);
    ParserXML2();
}

/// Before the answer is read: the record works out the addresses of this start from the mirror.
void Loading3::takeMirror(const std::string& url) {
    // Reported once for an attempt, however many mirrors answer.
    if (!std::exchange(hasAnswer_, true)) reportStep(Steps::load_succ_client_conf_json);
    trace("load version ");
    const std::vector<std::string> all = mirrors();
    // The loader knows just the full address, so the mirror is found as a part of it; the first
    // match in the list counts.
    auto winner = std::ranges::find_if(all, [&](const std::string& one) { return url.find(one) != url.npos; });
    if (winner != all.end()) DorvoServices::clientConfURL = "http://" + *winner;
    trace("get best speed url", DorvoServices::clientConfURL);
}

void Loading3::onLoadError2(DorvoEvent& event) {
    report("onLoadError2");
    // A mirror is counted out even if the event brings no loader.
    if (Ref<DorvoLoader> loader = event.target.as<DorvoLoader>()) {
        trace("Loading3,onLoadError", loader->getError());
        if (loader->resData())
            DorvoLuaIO::gameNetworkExceptionReport(net_first_request, loader->getError(), loader->url());
        // A web page in place of the configuration shows that somebody answered, so it counts as
        // unreadable and not as silence.
        if (loader->getError() == decoding::webPageInstead) hasUnreadableAnswer_ = true;
    }
    ruleOutMirror();
}

/// Where nobody has answered at all, the time-out decides.
void Loading3::ruleOutMirror() {
    // With three mirrors, two of them silent and one unreadable, the third call reaches 0 and ends
    // the attempt. The test for 0 comes first because the counter is unsigned and would wrap
    // round.
    if (mirrorsLeft_ > 0 && --mirrorsLeft_ == 0 && hasUnreadableAnswer_) onLoadError();
}

/// The requests go on beneath the dialog: a slow answer is still welcome.
void Loading3::_checkLoadComplete(const Arguments&) {
    report("_checkLoadComplete");
    // The timer has fired, so endAttempt() mustn't clear its number later.
    _loadHttpVersion_n = 0;
    DorvoLuaIO::gameNetworkExceptionReport(net_first_request, "clientConf.json timeout", "");
    enterGameCheckNet({this, &Loading3::retry2});
}

void Loading3::endAttempt() {
    clearSetTimeout(std::exchange(_loadHttpVersion_n, 0));
    // The list is emptied before the loaders are dropped, so whatever runs meanwhile finds none of
    // the old ones in it.
    for (Ref<DorvoLoader>& loader : std::exchange(httploaders, {})) drop(loader);
}

bool Loading3::ParseXml(const std::string& text) {
    report("ParseXml");
    // A new record for each text, so that fields from an earlier answer don't mix with this one.
    DorvoCore::httpVersion = create<VersionListVO>();
    if (!reads(*DorvoCore::httpVersion.get(), &VersionListVO::parserJson, text)) {
        DorvoCore::httpVersion = create<VersionListVO>();  // half a record would count as read
        return false;
    }
    loading().onCDNsParserOK();
    reportStep(Steps::parse_succ_client_conf_json);
    trace("get best speed url222", DorvoServices::clientConfURL);
    return true;
}

void Loading3::onLoadError() {
    report("onLoadError");
    reportStep(Steps::load_fail_client_conf_json);
    endAttempt();
    // Failed attempts 1 to 3 raise the counter to 3 and are repeated at once; the fourth asks the
    // player.
    if (loadClientConf_loadn >= silentRepeats) return enterGameCheckNet({this, &Loading3::retry2});
    ++loadClientConf_loadn;
    loadHttpVersion();
}

void Loading3::enterGameCheckNet(const Callback<bool(const Value&)>& retry) {
    report("enterGameCheckNet");
    // While a question is open the later one is left out, together with its retry action: the
    // button keeps the action of the first.
    if (confirmWin_n != closed) return;
    confirmWin_n = ask(reason(DorvoLang::s1), {DorvoLang::s2, retry}, {DorvoLang::s3, {this, &Loading3::quitGame}});
    trace("loading3.enterGameCheckNet okBtn_label : " + DorvoLang::s2 + ", noBtn_label : " + DorvoLang::s3);
}

bool Loading3::retry2(const Value&) {
    report("retry2");
    confirmWin_n = closed;
    // The launch has already gone on with an answer; another request would start it a second time.
    if (onLoaderComplete_bool) return true;
    // Gives the player a full set of silent attempts again.
    loadClientConf_loadn = 0;
    loadHttpVersion();
    return true;
}

bool Loading3::quitGame(const Value&) {
    report("quitGame");
    confirmWin_n = closed;
    World::quit();
    return true;
}

// With the remote record in place -------------------------------------------------------------------------------------

void Loading3::ParserXML2() {
    report("ParserXML2");
    VersionListVO& remote = *DorvoCore::httpVersion.get();
    // Test builds keep the address the record already has; the others join the winning mirror and
    // the record's own folder.
    if (!DorvoCore::IsTest())
        remote.res_url = StringUtils::remove2Line(DorvoServices::clientConfURL + "/" + remote.cache_res_url);
    trace("load clientconfig end", remote.res_url, DorvoCore::clientVersion->APPVERSION,
          DorvoCore::packclientVersion->APPVERSION);
    // Checked before the SDK starts, because a restart from here runs the whole stage again.
    if (bool lacks = lacksLastPackage(); lacks || isCacheOfAnotherApp()) {
        trace("delfile luazip", lacks);
        moveBar(0, 0.5f);
        return _restartGame();
    }
    CrashReporter::start();
    Tolvane::SDKEventManager::useRGX(remote.app_use_rgx);
    if (DorvoCore::IsTest())
        updateStage().init();
    else
        ApplyIDFA();
}

/// The player may read the system's question for as long as they like, so this wait has no limit.
void Loading3::ApplyIDFA() {
    report("ApplyIDFA");
    bool asks = ToolUtils::isIphone() && DorvoCore::httpVersion->applyidfa_status == "1";
    bool hasSDK = !Tolvane::SDKEventManager::GetVersionName().empty();  // else nobody would answer
    if (!asks || !hasSDK) return IDFA_back();
    // Set before the question is sent, so that an answer arriving at once isn't ignored.
    waitsForTracking_ = true;
    listenerAppEvent(DorvoEventEnum::clientConf_idfa_event,
                     attempting(DorvoEvent::EventCallback(this, &Loading3::onTrackingAnswer)));
    Tolvane::SDKEventManager::Send("doReqATTPermissions");
}

void Loading3::onTrackingAnswer(DorvoEvent&) {
    trace("!!! codeIDFA333333 : ");
    // The exchange lets one answer through; a repeated event would start the SDK twice.
    if (std::exchange(waitsForTracking_, false)) IDFA_back();
}

void Loading3::IDFA_back() {
    report("IDFA_back");
    trace("ProxyInit");
    // Given before InitSDK(), so the SDK has the language when it starts.
    Tolvane::SDKEventManager::SetLanguage(DorvoVer::getSDKLanguage());
    if (DorvoLuaIO::IsDelayInitSDK()) return updateStage().init();  // the scripts start it
    reportStep(Steps::sdk_init);
    // The flag, the listener and the timer are in place before the start, since a failure may be
    // reported straight away.
    waitsForSDK_ = true;
    listenerAppEvent("OnInitFailed", {this, &Loading3::onInitFailed});
    sdkTimeout_ = setTimeout({this, &Loading3::offerSDKAgain}, sdkPatience, getReportSign());
    DorvoLuaIO::InitSDK();
}

void Loading3::offerSDKAgain(const Arguments&) {
    // Reached by the time-out or by a reported failure. Clearing the timer keeps it from asking
    // again after a failure.
    clearSetTimeout(std::exchange(sdkTimeout_, 0));
    // Once the update stage has begun, a late failure is ignored.
    if (waitsForSDK_) enterGameCheckNet({this, &Loading3::retrySDK});
}

bool Loading3::retrySDK(const Value&) {
    confirmWin_n = closed;
    // Runs the whole start again, with a new 15 seconds.
    IDFA_back();
    return true;
}

void Loading3::stopWaitingForSDK() {
    waitsForSDK_ = false;
    clearSetTimeout(std::exchange(sdkTimeout_, 0));
    // The SDK may answer while the player is still being asked; the question is then closed.
    close(confirmWin_n);
}

void Loading3::describe(ClassOf<Loading3>& it) {
    it.extends<LaunchStage>();
    it.holds(&Loading3::httploaders);
}
DORVO_CLASS(Loading3);

}  // namespace dorvo
