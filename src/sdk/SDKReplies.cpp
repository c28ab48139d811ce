// What the native side tells the component `SDK`, and where that goes.
#include <map>

#include "app/AppNotices.h"
#include "app/DorvoGame.h"
#include "base/GameSaveData.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoEventEnum.h"
#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/object/Text.h"
#include "launch/GameLoading.h"
#include "launch/Loading.h"
#include "launch/Loading1.h"
#include "media/paint/tailor.h"
#include "media/uploadingPhoto.h"
#include "script/DorvoCallLuaTool.h"
#include "sdk/GameReport.h"
#include "sdk/LoginSuccVO.h"
#include "sdk/ProxyEvent.h"
#include "sdk/SDK.h"
#include "sdk/SDKEventManager.h"
#include "sdk/StartupContants.h"
#include "services/DorvoLuaIO.h"

namespace dorvo {
namespace {

using Events = DorvoEventEnum;
using Tolvane::ProxyEvent;
using Tolvane::SDKEventManager;
using Tolvane::StartupContants;

// Wraps a name and up to two values in an event and sends it to the whole app; values left out go
// as empty ones.
void announce(const char* name, const Value& data = {}, const Value& data2 = {}) {
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(name, data, data2));
}

void reportStep(std::int32_t step) {
    // Without an httpVersion no step is reported. With one, the same step goes out twice: as text
    // to GameReport and as a number to DorvoLuaIO.
    if (!DorvoCore::httpVersion) return;
    GameReport::gameReportData(std::to_string(step));
    DorvoLuaIO::gameStartReport(step);
}

// Separators stand between the parts only, and an empty part keeps its place: "0", "" and "5" with
// "|" give "0||5", so the receiver can go by position. No parts give an empty text.
std::string joined(const char* separator, const std::vector<std::string>& parts) {
    std::string all;
    for (std::size_t i = 0; i < parts.size(); ++i) all += (i > 0 ? separator : "") + parts[i];
    return all;
}

/// The native side writes an empty text where it has nothing to tell.
bool lacks(const JsonObject& fields, const char* key) { return fields.GetDictValue(key) == Value(""); }

// An empty text at the key gives a new, empty object, so a reply with nothing to tell is still
// delivered like any other; anything else is read as an object.
Ref<JsonObject> objectAt(const JsonObject& fields, const char* key) {
    return lacks(fields, key) ? create<JsonObject>() : fields.GetJsonObject(key);
}

// Decides where the error text is taken from: for this code name the handlers read "error_message"
// in the result, otherwise the reply's own msg.
bool isJapan() { return DorvoVer::code_name() == "KVRT_ja_jp"; }

}  // namespace

/// One reply on its way to whom it concerns.
class SDK::Reply {
public:
    /// Both fail with a `FormatError` where something else stands in the place of an object.
    Reply(SDK& sdk, const JsonObject& reply)
        : sdk(sdk),
          name(reply.GetString("eventName")),
          data(objectAt(reply, "eventData")),
          code(data->GetString("code")),
          msg(data->GetString("msg")),
          isSuccess(ProxyEvent::IsSuccess(code)) {}
    // Must run before deliver, which tells an object from a list by what this has left in obj.
    void readResults();
    void deliver();

private:
    using Handler = void (*)(Reply&);
    static const std::map<std::string_view, Handler>& handlers();

    // Reads from obj, so it is for handlers only: deliver doesn't call one while obj is null.
    std::string operator[](const char* key) const { return obj->GetString(key); }
    void onSuccess(const char* event, const Value& eventData = {}) const {
        if (isSuccess) announce(event, eventData);
    }
    void toScripts(const char* notice, const std::string& results) const;
    void init();
    void login();
    void pay();
    void latePayment();
    void reportPayment() const;
    void obbProgress() const;
    void permissions() const;
    void trackingPermission() const;

    SDK& sdk;
    const std::string name;
    // Stands before code, msg and isSuccess because members are initialized in the order of their
    // declaration, and each of those is worked out from an earlier one.
    const Ref<JsonObject> data;
    const std::string code, msg;
    const bool isSuccess;
    Ref<JsonObject> obj;  // none when the result is a list
    std::vector<Ref<JsonObject>> list;
};

void SDK::proxyToGame(const std::string& strJson) {
    if (DorvoDebug::enabled) DorvoDebug::Log("=== proxyToGame === | strJson : ", secrets::masked(strJson));
    // Empty at first, so that the reply can be built inside the try and still be there for the
    // delivery after it.
    std::optional<Reply> reply;
    // Both steps that parse are in here. A FormatError from either drops the whole reply with a
    // warning, before a handler has run or an event has gone out.
    try {
        reply.emplace(*this, *create<JsonObject>(strJson));
        reply->readResults();
    } catch (const FormatError& error) {
        return DorvoDebug::LogWarning("proxyToGame drops a reply", std::string(error.what()));
    }
    // Outside the try on purpose of scope: a FormatError thrown by a handler goes on to the caller
    // and isn't logged as a dropped reply.
    reply->deliver();
}

void SDK::Reply::readResults() {
    // Names in multKeys carry a list and leave obj null. If their "obj" is an empty text, the list
    // stays empty too, and the reply is still delivered.
    if (std::ranges::find(multKeys, name) == multKeys.end())
        obj = objectAt(*data, "obj");
    else if (!lacks(*data, "obj"))
        list = data->GetListJsonObject("obj");
}

void SDK::Reply::deliver() {
    // A null obj means a list, which goes straight to the scripts without a look at the handlers.
    // Results A and B become "AのBの", with the mark after the last one as well.
    if (!obj) {
        std::string results;
        for (const Ref<JsonObject>& result : list) results += result->Serialize() + "の";
        return toScripts("!!! proxyToGame eventName2 : ", results);
    }
    // A name with a handler ends here; the scripts get the replies that the table doesn't know.
    if (auto handler = handlers().find(name); handler != handlers().end()) return handler->second(*this);
    toScripts("!!! proxyToGame eventName : ", obj->Serialize());
}

// The scripts get name^code^results^msg in one text. An empty msg still leaves the last "^", so
// the four places stay the same.
void SDK::Reply::toScripts(const char* notice, const std::string& results) const {
    DorvoDebug::Log(notice + name + " not parse !!!");
    DorvoCallLuaTool::callLua("DorvoLuaHooks.proxyToGame", joined("^", {name, code, results, msg}));
}

// The table is built on the first call and shared by later ones. Its keys are views, so the names
// behind them must live as long as the table. The lambdas capture nothing, which lets them turn
// into the plain function pointers of Handler.
const std::map<std::string_view, SDK::Reply::Handler>& SDK::Reply::handlers() {
    using On = ProxyEvent;
    // Serves two kinds of share. A failure is announced as well, as 2, so the listener hears of
    // the end either way.
    constexpr auto shared = [](Reply& it) { announce(Events::OnShareCompleteEvent, it.isSuccess ? 1 : 2); };
    // clang-format off
    static const std::map<std::string_view, Handler> all{
        // The start.
        {On::SDK_INIT, [](Reply& it) { it.init(); }},
        {On::SDK_CHECK_OBB, [](Reply& it) { it.obbProgress(); }},
        {On::SDK_CHECK_REQUISITE_PERMISSIONS, [](Reply& it) { it.permissions(); }},
        {On::SDK_CHECK_PERMISSIONS, [](Reply&) {}},
        {On::SDK_SPLASH_FINISHED, [](Reply&) { ProxyEvent::RECEIVE_SDK_SPLASH_FINISHED = true; }},
        {"doReqATTPermissions", [](Reply& it) { it.trackingPermission(); }},
        {On::SDK_EXIT, [](Reply& it) { if (it.isSuccess) it.sdk.OnSdkExit(); }},

        // The account.
        {On::SDK_LOGIN, [](Reply& it) { it.login(); }},
        {On::SDK_LOGIN_NO_DATA, [](Reply& it) {
            // A code that is neither success nor CODE_ERROR passes without an event.
            if (it.isSuccess) it.sdk.OnLoginSuccessWithoutToken();
            else if (it.code == ProxyEvent::CODE_ERROR) it.sdk.OnLoginFailed(it.msg);
        }},
        {On::SDK_DO_LEADLOGIN, [](Reply& it) {
            // The login data is built from the result directly; the last server's id and name,
            // which OnLoginSuccess copies, aren't set here.
            if (it.isSuccess) announce(Events::OnLoginSuccessEvent, create<LoginSuccVO>(*it.obj));
            else announce(Events::OnLoginFailedEvent, it.msg);
        }},
        {On::SDK_LOGOUT, [](Reply& it) {
            if (it.isSuccess) it.sdk.OnLogout(it.msg);
            else DorvoDebug::Log("SDK Logout fail");
        }},
        {On::SDK_REGISTER, [](Reply& it) {
            if (it.isSuccess) DorvoCallLuaTool::callLua("GameTrackManager.ReportRegisterEvent");
            else DorvoDebug::Log("SDK Register fail");
        }},
        {On::SDK_FOREIGN_FB_LOGIN_CALLBACK, [](Reply& it) {
            if (it.isSuccess) DorvoCallLuaTool::callLua("GameTrackManager.ReportLoginEvent");
        }},
        {On::SDK_FOREIGN_GAME_AREA_INFO, [](Reply& it) {
            // Taken as a raw value and written back as JSON, since it needn't be a text. Without
            // one, "{}" is stored, so that gameArea_ still holds an object.
            const Value area = it.obj->m_dict->get("areaInfo");
            if (it.isSuccess) it.sdk.OnGetGameArea(area.isNone() ? "{}" : json::write(area));
        }},
        {On::SDK_REAL_NAME_REGISTER, [](Reply& it) {
            // Goes by the code and not by isSuccess: 0 for an adult, 1 for a minor, 2 for every
            // other code, failures included.
            announce(Events::OnRealNameCompleteEvent,
                     it.code == On::CODE_REALNAME_ADULT ? 0 : it.code == On::CODE_REALNAME_NONAGE ? 1 : 2);
        }},
        {On::SDK_GAME_ASSISTANT_LOGIN, [](Reply& it) { it.onSuccess(Events::doGameAssistantLogin, it["serverID"]); }},
        {On::SDK_SEND_SERVER_INFO, [](Reply& it) { it.onSuccess(Events::doSendServerInfo, it["serverId"]); }},
        {On::SDK_TOURIST_TURN, [](Reply& it) { it.onSuccess(Events::doTouristsTurn); }},

        // The store.
        {On::SDK_PAY, [](Reply& it) { it.pay(); }},
        {On::SDK_REPAIR_PAY, [](Reply& it) { it.latePayment(); }},

        // Pictures, recordings and voice messages.
        {On::SDK_PICK_IMAGE, [](Reply& it) { if (it.isSuccess) it.sdk.OnSelectImagePath(it["path"]); }},
        {On::SDK_MULTI_PICK_IMAGE, [](Reply& it) {
            // A failure is told as "-1" in the place where a success has the count of pictures, as
            // in "2|a|b".
            if (it.isSuccess) it.sdk.onProxyOpenMultiPicker(it["path"]);
            else announce(Events::loadMultiPickerEvent, "-1");
        }},
        {"doPhotoScanQR", [](Reply& it) { it.onSuccess(Events::doPhotoScanQR_event, it.data->Serialize()); }},
        {On::SDK_SAVE_REC, [](Reply& it) {
            DorvoCallLuaTool::callLua("DorvoLuaHooks.saveVideoEnd", it.isSuccess ? 1 : 0);
        }},
        {On::SDK_VOICE_RECORD, [](Reply& it) {
            // Sent on failure too: the listener finds the code in the first place and the error
            // text in the last.
            announce(Events::VoiceRecordCallbackEvent,
                     joined("|", {it.code, it["localPath"], it["times"], it["errmsg"]}));
        }},
        {On::SDK_VOICE_UPLOAD, [](Reply& it) {
            announce(Events::VoiceRecordUploadedEndEvent,
                     joined("|", {it.code, it["downUrl"], it["localPath"], it["key"], it["errmsg"]}));
        }},
        {"doVoiceRecordDownload", [](Reply& it) {
            // Here the outcome is in the choice of the event, and the text is the bare path
            // without a code.
            announce(it.isSuccess ? Events::VoiceRecordDownEndSucEvent : Events::VoiceRecordDownEndFaultEvent,
                     it["localPath"]);
        }},
        {On::SDK_VOICE_PLAY, [](Reply& it) {
            // This "msg" is the one inside the result, not the reply's own.
            announce(Events::VoidePlayCallbackEvent, joined("|", {it.code, it["path"], it["msg"]}));
        }},
        {On::SDK_VOICE_TRANSLATE, [](Reply& it) {
            announce(Events::VoideTanslateCallbackEvent, joined("|", {it.code, it["result"], it["key"]}));
        }},

        // Sharing, invitations and communities.
        {On::SDK_SHARE, shared},
        {On::SDK_FB_SHARE_EVENT, shared},
        {On::SDK_MOUSE_GET_INVITE_CODE, [](Reply& it) {
            // Passes on the whole of eventData, code and msg included, and does so on failure as
            // well, so the listener has to look at the code itself.
            announce(Events::doAwardInviteInfoEvent, it.data->Serialize());
        }},
        {On::SDK_MOUSE_ACTIVE_INVITE_CODE, [](Reply& it) {
            announce(Events::doAwardInviteActiveEvent, it.data->Serialize());
        }},
        {On::SDK_MOUSE_QUERY_ROLE_LIST, [](Reply& it) {
            announce(Events::doAwardInviteRoleEvent, it.data->Serialize());
        }},
        {On::SDK_DO_NAVER_BIND, [](Reply& it) { it.onSuccess(Events::OnNaverBindSuccessEvent); }},
        {On::SDK_DO_OPEN_CAFA_FORUM, [](Reply& it) { it.onSuccess(Events::OnOpenCafeForumEvent); }},
        {On::SDK_DO_NAVER_SCREENSHOTS, [](Reply& it) { it.onSuccess(Events::OnNaverScreenshotsEvent); }},
        {On::SDK_DO_QUERY_NAVER_BIND_STATUS, [](Reply& it) {
            it.onSuccess(Events::OnQueryNaverBindStatusEvent, it["bindState"]);
        }},
    };
    // clang-format on
    return all;
}

// The start ----------------------------------------------------------------------------------------------------------

void SDK::Reply::init() {
    // The version check and the announcement run on every successful reply, while OnInitSucceed
    // lets only the first one through.
    if (isSuccess) {
        SDKEventManager::CheckVersion();
        SDKEventManager::ShowAnnouncement();
        sdk.OnInitSucceed(msg, obj->GetString("omCode"));
    } else if (isJapan()) {
        sdk.OnInitFailed(obj->GetString("error_message"));
        // Comes on top of the "OnInitFailed" that the line above announces, which carries no text;
        // this one brings the reason.
        announce(Events::OnInitFailedFromSDK, obj->GetString("error_message"));
    } else {
        sdk.OnInitFailed(msg);
    }
}

void SDK::OnInitSucceed(const std::string& info, const std::string& omCode) {
    // Only the first success goes on. A repeated one would report the step again and start the
    // launch a second time.
    if (std::exchange(OnInitSucceed_bool, true)) return;
    DorvoDebug::Log("OnInitSucceed", secrets::masked("msg", info), omCode);
    reportStep(StartupContants::sdk_init_succ);
    m_sdkInitSuccess = true;
    // Stored before the event goes out, so that a listener can already read it from GameSaveData.
    GameSaveData::omCode = omCode;
    announce("OnInitSucceed", omCode);
    // With a delayed SDK start, the launch isn't continued from here; the flag, the code and the
    // event above are in place all the same.
    if (DorvoLuaIO::IsDelayInitSDK()) return DorvoDebug::Log("SDK.OnInitSucceed skip call Loading1.init");
    // Without a loading screen, or without its ld1, there is nothing to continue.
    if (const Ref<Loading> launch = Loading::Instance(); launch && launch->ld1)
        launch->ld1->attempt([&] { launch->ld1->init(); });
}

// Leaves OnInitSucceed_bool alone, so a later success still goes through in full.
void SDK::OnInitFailed(const std::string& failInfo) {
    reportStep(StartupContants::sdk_init_fail);
    announce("OnInitFailed");
    log::information("OnInitFailed : " + secrets::masked("msg", failInfo));
}

void SDK::Reply::obbProgress() const {
    if (!isSuccess) return DorvoDebug::Log("=== proxyToGame === parse strJson error.");
    auto part = [&](const char* key) { return text::trim(obj->GetString(key)); };
    // Seven places: total size, current size, speed, percent, msg, status, code. The msg is the
    // reply's own and isn't trimmed; the code is the one inside the result.
    const std::string line = joined("|", {part("totalSize"), part("currentSize"), part("speed"), part("percent"), msg,
                                          part("status"), part("code")});
    DorvoDebug::Log(line);
    if (GameLoading::instance) GameLoading::instance->reflashObbDownProgress(line);
}

void SDK::Reply::permissions() const {
    if (!GameLoading::instance) return;  // the first scene is over
    // The setting is handed on as the text it came in, under the key as the native side spells it.
    if (isSuccess) return GameLoading::instance->CheckRequisitePermissionsSuccHandler(obj->GetString("nerverNotify"));
    GameLoading::instance->CheckRequisitePermissionsFailHandler();
}

void SDK::Reply::trackingPermission() const {
    if (!isSuccess) return announce(Events::clientConf_idfa_event);  // the launch waits for any answer
    // The reply's success only says that there is an answer. The answer is the result's own code:
    // "1" is a yes, and anything else counts as a no.
    const bool isAllowed = obj->GetString("code") == "1";
    // Two steps go out for one answer: 5100, then 5101 for a yes or 5102 for a no. They don't pass
    // through reportStep, so its httpVersion test doesn't hold them back.
    DorvoLuaIO::gameStartReport(StartupContants::enter_IDFA);
    DorvoLuaIO::gameStartReport(isAllowed ? StartupContants::enter_IDFA1 : StartupContants::enter_IDFA2);
    if (isAllowed) {
        SDKEventManager::AppflyerTrackSelfDefine("allowtrack");
        DorvoDebug::Log("allowtrack");
    }
    // Comes last, after the reports, because the launch waits for this event.
    announce(Events::clientConf_idfa_event);
}

// The account --------------------------------------------------------------------------------------------------------

void SDK::Reply::login() {
    if (isSuccess) {
        // The result is turned back into text because OnLoginSuccess takes JSON and parses it
        // again.
        sdk.OnLoginSuccess(obj->Serialize());
        DorvoCallLuaTool::callLua("GameTrackManager.ReportLoginEvent");
    } else if (code == ProxyEvent::CODE_ERROR) {
        sdk.OnLoginFailed(isJapan() ? obj->GetString("error_message") : msg);
    } else if (code == ProxyEvent::CODE_GOOGLE_ERROR) {
        // Goes around OnLoginFailed in order to send the code along as the second value. Codes not
        // named here end without an event.
        announce(Events::OnLoginFailedEvent, obj->GetString("error_message"), code);
    }
}

void SDK::OnLoginSuccess(const std::string& loginInfoJson) {
    DorvoDebug::Log("OnLoginSuccess", secrets::masked(loginInfoJson));
    Ref<JsonObject> result = create<JsonObject>(loginInfoJson);
    Ref<LoginSuccVO> login = create<LoginSuccVO>(*result);
    // The last server is set by hand from the same object, and before the event, so that listeners
    // get the login data complete.
    login->lastSeverId = result->GetString("last_server_id");
    login->lastSeverName = result->GetString("last_server_name");
    announce(Events::OnLoginSuccessEvent, login);
}

void SDK::OnLoginSuccessWithoutToken() {
    DorvoDebug::Log("OnLoginSuccessWithoutToken");
    announce(Events::OnLoginSuccessWithoutTokenEvent);
}

void SDK::OnLoginFailed(const std::string& reason) {
    DorvoDebug::Log("OnLoginFailed", secrets::masked("msg", reason));
    announce(Events::OnLoginFailedEvent, reason);
}

void SDK::OnLogout(const std::string& msg) {
    DorvoDebug::Log("OnLogout", secrets::masked("msg", msg));
    // The msg goes to the log only; the event carries nothing.
    announce(Events::SDKRestartState);
}

void SDK::OnGetGameArea(const std::string& gameArea) {
    DorvoDebug::Log("OnGetGameArea", secrets::masked("areaInfo", gameArea));
    gameArea_ = gameArea;
}

// The store ----------------------------------------------------------------------------------------------------------

void SDK::Reply::pay() {
    // The outcome itself is only logged, good or bad. The scripts hear of a payment through
    // reportPayment, and from here only if the result has both a contentType and a contentId.
    if (!isSuccess) return sdk.OnPayFailed(msg);
    sdk.OnPaySuccess(msg);
    if (!obj->GetString("contentType").empty() && !obj->GetString("contentId").empty()) reportPayment();
}

void SDK::Reply::latePayment() {
    if (!isSuccess) return;
    // The payment is recorded before it is reported. There is no test of contentType here, so an
    // empty one leaves its place in the report empty.
    sdk.recordPayment(obj->GetString("transactionId"), obj->GetString("money"), obj->GetString("contentId"), 1, "", "");
    reportPayment();
}

void SDK::Reply::reportPayment() const {
    // The scripts get contentType^contentId^payInfoJson^time. The third part comes from the SDK
    // object and not from the reply, so it is whatever is stored there at this moment.
    const std::string report = joined(
        "^", {obj->GetString("contentType"), obj->GetString("contentId"), sdk.payInfoJson, obj->GetString("time")});
    DorvoCallLuaTool::callLua("GameTrackManager.ReportPayEvent", report);
}

void SDK::OnPaySuccess(const std::string& info) { DorvoDebug::Log("OnPaySuccess", secrets::masked("msg", info)); }
void SDK::OnPayFailed(const std::string& reason) { DorvoDebug::Log("OnPayFailed", secrets::masked("msg", reason)); }

// Pictures -----------------------------------------------------------------------------------------------------------

Bytes SDK::getBytes(const std::string& path) { return Files::read(path); }

void SDK::OnSelectImagePath(const std::string& path) {
    // Added to the pictures already there; unlike the picking of several, this doesn't clear them
    // first.
    uploadingPhoto::addPhotoBytes(getBytes(path));
    // With the tailor on, the path goes to uploadIcon and the event below isn't sent from here.
    // Otherwise listeners get the number of pictures, not the path.
    if (tailor::uploadEnabled) return AppNotices::uploadIcon(path);
    announce(Events::OnTrailorEndEvent, uploadingPhoto::getCount());
}

void SDK::onProxyOpenMultiPicker(Text result) {
    if (!result || result->empty()) return DorvoDebug::Log("onProxyOpenMultiPicker result is IsNullOrEmpty");
    // Pictures of an earlier choice go first, so that the store holds only those accepted below.
    uploadingPhoto::clearData();
    std::string paths = text::trim(*result);
    // Cuts the bars at the end: "a|b||" becomes "a|b". With nothing but bars the search gives
    // npos, npos + 1 is 0, and the whole text is erased.
    paths.erase(paths.find_last_not_of('|') + 1);
    std::vector<std::string> accepted;
    for (const std::string& path : text::split(paths, "|")) {
        // An empty path can still come from the middle, as in "a||b". A bad path is skipped, and
        // the rest go on.
        if (path.empty() || !Files::isFile(path)) {
            DorvoDebug::Log("onProxyOpenMultiPicker path is null. result : " + *result);
            continue;
        }
        uploadingPhoto::addPhotoBytes(getBytes(path));
        accepted.push_back(path);
    }
    // The count is of accepted files only: "a|b" with b missing gives "1|a", and no file at all
    // gives "0|".
    announce(Events::loadMultiPickerEvent, std::to_string(accepted.size()) + "|" + joined("|", accepted));
}

// Notices with operations of their own -------------------------------------------------------------------------------

void SDK::nativeCodeToGame(const std::string& content) {
    // "copyToClip@hello" gives "copyToClip". Without an "@", find returns npos and substr keeps
    // the whole text.
    const std::string notice = content.substr(0, content.find('@'));  // the rest may be what the player has copied
    DorvoDebug::Log("nativeCodeToGame", notice);
    if (notice == "copyToClip") announce("copyToClipSucces");
}

void SDK::OnAndroidKeyboard(Text height) {
    // A height that is missing or isn't a number counts as 0, and is announced like any other.
    AndroidKeyboardHeight = text::to<std::int32_t>(height.value_or("")).value_or(0);
    announce(Events::OnAndroidKeyBoardHightEvent, AndroidKeyboardHeight);
}

void SDK::doCloseDataStation() {
    DorvoDebug::Log("doCloseDataStation");
    announce(Events::doCloseDataStationEvent);
}

void SDK::SetPause() {
    // A pause can come while there is no game yet; then it is passed over.
    if (DorvoCore::game) DorvoCore::game->pauseTime();
}

void SDK::SetResume() {
    if (DorvoCore::game) DorvoCore::game->resumeTime();
}

}  // namespace dorvo
