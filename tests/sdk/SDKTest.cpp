#include <gtest/gtest.h>

#include <set>

#include "base/GameSaveData.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/EventDispatcher.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/platform/Application.h"
#include "engine/platform/NativeSide.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "media/paint/tailor.h"
#include "media/uploadingPhoto.h"
#include "sdk/LoginSuccVO.h"
#include "sdk/SDK.h"
#include "services/DorvoLuaIO.h"
#include "support/RecordingSDK.h"
#include "support/UiTest.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

class SDKTest : public testing::UiTest {
protected:
    SDKTest() {
        // The Lua functions append their name and argument to heard, and a call without an
        // argument shows as "register(nil)". The global sdk keeps the instance of this moment, so
        // a test that replaces the SDK must set it again.
        lua(R"(sdk = SDK.instance
               heard = ''
               local function hear(name) return function(a) heard = heard .. name .. '(' .. tostring(a) .. ')' end end
               DorvoLuaHooks = {proxyToGame = hear 'hook', saveVideoEnd = hear 'saved'}
               GameTrackManager = {ReportLoginEvent = hear 'login', ReportRegisterEvent = hear 'register',
                                   ReportPayEvent = hear 'pay'})");
    }

    // Appends the event as name(data data2) without a separator, with "object" in place of an
    // object's content: E and 103 become "OnLoginFailedEvent(E103)". Listening twice to one name
    // would record each event twice. The last event's data stays in data for closer inspection.
    void listen(const std::string& name) {
        DorvoBehaviour::appEvents()->addEventListener(name, [this](DorvoEvent& event) {
            data = event.data;
            events += event.name + "(" + (data.object() ? "object" : data.toText()) + event.data2.toText() + ")";
        });
    }
    /// The events that were listened to, then the calls of the scripts.
    std::string reply(const std::string& name, const std::string& code, const std::string& obj = "\"\"") {
        SDK::instance->proxyToGame(R"({"eventName":")" + name + R"(","eventData":{"code":")" + code +
                                   R"(","msg":"M","obj":)" + obj + "}}");
        return std::exchange(events, "") + lua("local all = heard; heard = ''; return all");
    }

    testing::RecordingSDK& phone = testing::RecordingSDK::install();
    std::string events;
    Value data;
};

TEST_F(SDKTest, EveryOperationSendsExactlyItsCommand) {
    // Each row holds a Lua call and the command expected from it. Trimming removes a final line
    // break, which would otherwise give an empty row and make at(1) throw.
    const std::string table = text::trim(Files::readText(testing::dataFolder() + "/sdk_commands.tsv"));
    for (const std::string& line : text::split(table, "\n")) {
        const std::vector<std::string> row = text::split(line, "\t");
        // The returned word shows that the script ran to its end.
        EXPECT_EQ(lua("sdk:" + row.at(0) + "; return 'done'"), "done");
        EXPECT_EQ(phone.take(), row.at(1)) << row.at(0);
    }
    // With flag33 set, the command asks for encryption although the argument is false.
    lua("SDK.flag33 = true; sdk:proxyVoiceRecordStart('a', false)");
    EXPECT_EQ(phone.take(), R"({"eventName":"doVoiceRecordStart","eventData":{"path":"a","encrypt":1}})");
}

TEST_F(SDKTest, OnlyWhatPlayersWriteIsLeftOutOfTheLog) {
    std::string logged;
    const int listener = log::listen([&](const log::Line& line) { logged += line.message + "\n"; });
    // The second call carries "doShare" as its path. It must still be logged, which shows that the
    // choice isn't made by searching the whole command for that word.
    lua("sdk:proxyShareText('my words'); sdk:proxyVoiceRecordStart('doShare', false)");
    log::stopListening(listener);
    EXPECT_EQ(logged.find("my words"), logged.npos) << logged;
    EXPECT_NE(logged.find("strJson :  / {\"eventName\":\"doVoiceRecordStart"), logged.npos) << logged;
}

TEST_F(SDKTest, FactsAreAskedUntilTheDeviceHasAnswered) {
    SDK& sdk = *SDK::instance;
    // The device has no answer yet. The empty result must not be kept, or the rounds below would
    // never see the 7.
    EXPECT_EQ(sdk.GetAdCode(), "");
    phone.values = {{"AdCode", "7"}, {"DeviceModel", "P7"}, {"SystemVersion", "9"}, {"SDAvailableSize", "1024"}};
    // The first round asks the device and the second is served from what was kept, so the list of
    // questions at the end has no third AdCode and no second DeviceModel.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(sdk.GetAdCode(), "7");
        EXPECT_EQ(sdk.GetModel(), "P7|Android 9");
        EXPECT_EQ(sdk.freeDiskSpace(true), 1024);
    }
    // Passing false asks again even though a value is kept; an answer that is no number leaves the
    // earlier 1024 in force.
    phone.values["SDAvailableSize"] = "full";
    EXPECT_EQ(sdk.freeDiskSpace(false), 1024);
    EXPECT_EQ(phone.take(), "AdCode? AdCode? DeviceModel? SystemVersion? SDAvailableSize? SDAvailableSize?");
}

TEST_F(SDKTest, ItStartsOnce) {
    SDK::instance->sceneObject().destroyNow();  // the launch has started that one
    SceneObject::make("sdk")->add<SDK>();
    lua("sdk = SDK.instance");
    // Discards the commands recorded so far, so that the next take() holds only those of
    // ProxyInit.
    phone.take();
    Ref<VersionListVO> remote = DorvoCore::httpVersion.get();
    remote->twitter_callback_url = "t", remote->pre_status = "p", remote->fb_permissions = "f";
    remote->customer_email = remote->rw_permission = "", remote->open_third_login = "o";
    remote->close_permissondialog_again = "c";
    // The arguments don't reach the command in their own order: '1' becomes is_in_sh_state, '2'
    // is_use_https, '3' is_use_sh_url, and '4' fills both sdk_type and tl_sdk_type. The other
    // values come from the version record filled in above.
    lua("sdk:ProxyInit('1', '2', '3', '4')");
    EXPECT_EQ(phone.take(), R"({"eventName":"doInit","eventData":{"is_use_https":"2","is_in_sh_state":"1",)"
                            R"("is_use_sh_url":"3","sdk_type":"4","tl_sdk_type":"4","isMainLand":"0",)"
                            R"("twitter_redirect_url":"t","is_preStatus":"p","FBPermissions":"f","customer_email":"",)"
                            R"("open_third_login":"o","close_permissondialog_again":"c"}})");

    // In store review the start leads no further.
    DorvoCore::clientVersion->APPVERSION = remote->sh_version_list = "1.0.0";
    DorvoVer::bIsDelayInitSDK = true;
    listen("OnInitSucceed");
    EXPECT_EQ(reply("doInit", "100", R"({"omCode":"om"})"), "OnInitSucceed(om)");
    EXPECT_EQ(GameSaveData::omCode, "om");
    EXPECT_NE(phone.take().find(R"("eventId":"77")"), std::string::npos);
    // A second success raises no event. The take() after InitSDK shows that it sent nothing
    // either, and that InitSDK doesn't repeat doInit.
    EXPECT_EQ(reply("doInit", "100"), "");
    DorvoLuaIO::InitSDK();
    EXPECT_EQ(phone.take(), R"({"eventName":"doCheckVersion","eventData":""} )"
                            R"({"eventName":"doShowAnnouncement","eventData":""})");
}

TEST_F(SDKTest, EveryReplyReachesWhomItConcerns) {
    // One reply and the text it should cause: name, code and obj go to reply(), and effect is what
    // it returns, events first and script calls after them. An empty effect means that none of the
    // recorded receivers was reached.
    struct Case {
        const char *name, *code, *obj, *effect;
    };
    const char *none = "\"\"", *why = R"({"error_message":"E"})";
    // Each field has a value of its own, so an event that picks the wrong one shows it in its
    // text.
    const char* voice =
        R"({"localPath":"l","times":3,"errmsg":"e","downUrl":"d","key":"k","path":"p","msg":"m","result":"r"})";
    // The rows run from top to bottom against one SDK. A failed login shows the message M for 101
    // but E and the code for 103. doPay reports nothing, as no order was placed before it, while
    // doSupplyIAP builds its report from the reply. Unknown names go to the hook as
    // name^code^obj^msg, with null turned into {}; an array gets through only for a name
    // registered for lists, and then each element is followed by の.
    const Case cases[] = {
        {"doLogin", "101", why, "OnLoginFailedEvent(M)"},
        {"doLogin", "102", why, ""},
        {"doLogin", "103", why, "OnLoginFailedEvent(E103)"},
        {"doSdkLogin", "100", none, "OnLoginSuccessWithoutTokenEvent()"},
        {"doSdkLogin", "101", none, "OnLoginFailedEvent(M)"},
        {"doLeadLogin", "100", none, "OnLoginSuccessEvent(object)"},
        {"doLeadLogin", "7", none, "OnLoginFailedEvent(M)"},
        {"doLogout", "100", none, "SDKRestartState()"},
        {"doLogout", "101", none, ""},
        {"doInit", "101", why, "OnInitFailed()"},
        {"doRegister", "100", none, "register(nil)"},
        {"doForeignFBLoginCallBack", "100", none, "login(nil)"},
        {"doShowRealNameRegister", "200", none, "OnRealNameCompleteEvent(0)"},
        {"doShowRealNameRegister", "201", none, "OnRealNameCompleteEvent(1)"},
        {"doShowRealNameRegister", "", none, "OnRealNameCompleteEvent(2)"},
        {"doGameAssistantLogin", "100", R"({"serverID":"5"})", "doGameAssistantLogin(5)"},
        {"doSendServerInfo", "100", R"({"serverId":"5"})", "doSendServerInfo(5)"},
        {"doTouristsTurn", "100", none, "doTouristsTurn()"},
        {"doTouristsTurn", "101", none, ""},
        {"doSaveRec", "100", none, "saved(1)"},
        {"doSaveRec", "101", none, "saved(0)"},
        {"doShare", "100", none, "OnShareCompleteEvent(1)"},
        {"faceBookShare", "101", none, "OnShareCompleteEvent(2)"},
        {"doMultiPickImage", "101", none, "loadMultiPickerEvent(-1)"},
        {"doVoiceRecord", "100", voice, "VoiceRecordCallbackEvent(100|l|3|e)"},
        {"doVoiceRecordUpload", "101", voice, "VoiceRecordUploadedEndEvent(101|d|l|k|e)"},
        {"doVoicePlay", "100", voice, "VoidePlayCallbackEvent(100|p|m)"},
        {"doVoiceTranslate", "100", voice, "VoideTanslateCallbackEvent(100|r|k)"},
        {"doVoiceRecordDownload", "100", voice, "VoiceRecordDownEndSucEvent(l)"},
        {"doVoiceRecordDownload", "101", voice, "VoiceRecordDownEndFaultEvent(l)"},
        {"doAwardInviteRole", "101", "{}", R"(doAwardInviteRoleEvent({"code":"101","msg":"M","obj":{}}))"},
        {"doPhotoScanQR", "100", "{}", R"(doPhotoScanQR_event({"code":"100","msg":"M","obj":{}}))"},
        {"doQueryNaverBindStatus", "100", R"({"bindState":"1"})", "OnQueryNaverBindStatusEvent(1)"},
        {"doReqATTPermissions", "100", R"({"code":"1"})", "clientConf_idfa_event()"},
        {"doReqATTPermissions", "101", none, "clientConf_idfa_event()"},
        {"doCheckPermissions", "100", none, ""},
        {"doPay", "100", R"({"contentType":"t"})", ""},
        {"doSupplyIAP", "100", R"({"transactionId":"x","money":"6","contentId":"c","time":"9"})",
         R"(pay(^c^{"gameOrderNo":"x","cash":"6","productId":"c","count":1,"callBackInfo":"","callBackUrl":""}^9))"},
        {"news", "5", "null", "hook(news^5^{}^M)"},
        {"news", "5", "[1]", ""},
        {"list", "100", R"([{"a":1},{"b":"2"}])", R"(hook(list^100^{"a":1}の{"b":"2"}の^M))"},
        {"list", "100", none, "hook(list^100^^M)"},
    };
    // No row expects this event, so it is added by hand; otherwise it would go unnoticed if it
    // came with the doInit failure.
    std::set<std::string> names{"OnInitFailedFromSDK"};
    // The part before the bracket is the event's name. The set keeps each name once, since several
    // rows share one event. Names of Lua hooks get in as well and do no harm.
    for (const Case& one : cases) names.insert(text::split(one.effect, "(")[0]);
    for (const std::string& name : names)
        if (!name.empty()) listen(name);
    // Has to come before the loop, because the "list" rows depend on it.
    lua("SDK.addMultJsonKey('list')");
    for (const Case& one : cases) EXPECT_EQ(reply(one.name, one.code, one.obj), one.effect) << one.name << one.code;

    // Now an order exists, so the same doPay reply is reported: order number, price, product and
    // count come from ProxyPay; type, content id and time come from the reply. Registering doShare
    // as a list name sends it to the hook, and its usual event no longer comes.
    lua("sdk:ProxyPay('o', 0.99, 'p', 2, 'i', 'u', '', '', '', '', '', ''); SDK.addMultJsonKey('doShare')");
    EXPECT_EQ(reply("doPay", "100", R"({"contentType":"t","contentId":"c","time":"9"})"),
              R"(pay(t^c^{"gameOrderNo":"o","cash":0.99,"productId":"p","count":2,"callBackInfo":"i",)"
              R"("callBackUrl":"u"}^9))");
    EXPECT_EQ(reply("doShare", "100"), "hook(doShare^100^^M)");
    // With this product code, a login failing with 101 shows the error message E where it showed M
    // before, and a failed start raises a second event that carries E.
    DorvoVer::productCode = "KVRT_ja_jp";
    EXPECT_EQ(reply("doLogin", "101", why), "OnLoginFailedEvent(E)");
    EXPECT_EQ(reply("doInit", "101", why), "OnInitFailed()OnInitFailedFromSDK(E)");
}

TEST_F(SDKTest, ALoginBringsItsRecord) {
    listen("OnLoginSuccessEvent");
    EXPECT_EQ(reply("doLogin", "100", R"({"uuid":"u","token":"t","userId":7,"serverId":"s","last_server_name":"n"})"),
              "OnLoginSuccessEvent(object)login(nil)");
    give("vo", data);
    // The bar at the end shows that adCode is an empty string: a nil in last place would shorten
    // the table and leave the bar out.
    EXPECT_EQ(lua("return table.concat({vo.uuId, vo.token, vo.userId, vo.serverId, vo.lastSeverName, vo.adCode}, '|')"),
              "u|t|7|s|n|");
}

TEST_F(SDKTest, PickedPhotosJoinTheUploadList) {
    for (const char* name : {"loadMultiPickerEvent", "OnUploadIconEvent", "OnTrailorEndEvent"}) listen(name);
    const std::string photo = game.folder / "a.jpg", one = R"({"path":")" + photo + "\"}";
    Files::write(photo, "picture");
    EXPECT_EQ(reply("doPickImage", "100", one), "OnUploadIconEvent(" + photo + ")");
    // With uploading off, the same reply ends in a different event and the path isn't passed on.
    tailor::uploadEnabled = false;
    EXPECT_EQ(reply("doPickImage", "100", one), "OnTrailorEndEvent(2)");
    // The list has spaces around it, a file that doesn't exist and empty parts. Only the existing
    // photo is left, so the event gives the count 1 and its path.
    EXPECT_EQ(reply("doMultiPickImage", "100", R"({"path":" )" + photo + "|/gone.jpg|| \"}"),
              "loadMultiPickerEvent(1|" + photo + ")");
    EXPECT_EQ(uploadingPhoto::getCount(), 1);
    // A list of nothing but separators still raises the event, with the count 0, so listeners
    // aren't left waiting.
    EXPECT_EQ(reply("doMultiPickImage", "100", R"({"path":"|"})"), "loadMultiPickerEvent(0|)");
}

TEST_F(SDKTest, ThePhonesNoticesBecomeEvents) {
    // Each row holds the operation, its text and the expected event. A keyboard height that is no
    // number counts as 0. For nativeCodeToGame the part before the first @ decides, so
    // "other@copyToClip" does nothing. A share reply whose eventData is a plain string has no code
    // and ends as 2, like a failed one.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"OnAndroidKeyboard", "300", "OnAndroidKeyBoardHightEvent(300)"},
        {"OnAndroidKeyboard", "high", "OnAndroidKeyBoardHightEvent(0)"},
        {"onBackBtnPressed", "x", "onBackBtnClickEvent()"},
        {"OnSaveImageFail", "x", "OnSaveImageFail()"},
        {"OnSaveImageSucc", "x", "OnSaveImageSucc()"},
        {"doCloseDataStation", "", "doCloseDataStationEvent()"},
        {"nativeCodeToGame", "copyToClip@a@b", "copyToClipSucces()"},
        {"nativeCodeToGame", "other@copyToClip", ""},
        {"SetPause", "", "ApplicationPause()"},
        {"SetResume", "", "ApplicationFocus()"},
        {"proxyToGame", R"({"eventName":"doShare","eventData":""})", "OnShareCompleteEvent(2)"},
    };
    std::set<std::string> names;
    for (auto [operation, notice, effect] : cases)
        if (*effect) names.insert(text::split(effect, "(")[0]);
    for (const std::string& name : names) listen(name);
    for (auto [operation, notice, effect] : cases) {
        // Goes through the scene object by the operation's name, not by a direct call, so the
        // names themselves are tested too.
        SDK::instance->sceneObject().send(operation, {notice});
        EXPECT_EQ(std::exchange(events, ""), effect) << operation << " " << notice;
    }
}

TEST_F(SDKTest, OnlyAPhoneHasAHostActivity) {
    phone.values["IsEmulator"] = "True";
    // Joins the emulator flag, the stored value, the cache path and the clipboard into one text.
    // Off the phone only "0v" is left, because the path and the clipboard stay empty. The exit
    // reply with 101 is part of it, so the checks of isQuitting also show that this code doesn't
    // quit on either platform.
    auto use = [&] {
        const std::string answers =
            lua("sdk:copyToClip('code'); sdk:setLocalStorage('k', 'v') "
                "return sdk:GetMouNiQi() .. sdk:getLocalStorage('k') .. SDK.getCachePath()");
        frames(2);
        reply("doExit", "101");
        return answers + Application::clipboard();
    };
    EXPECT_EQ(use(), "0v");
    reply("doExit", "100");
    EXPECT_FALSE(World::isQuitting());

    testing::playOn(Platform::Kind::android);
    // Starts the SDK again after the platform has changed; the answers that follow are those of a
    // phone.
    SDK::init();
    EXPECT_EQ(use(), "1v" + Folders::persistentData() + "code");
    EXPECT_FALSE(World::isQuitting());
    reply("doExit", "100");
    EXPECT_TRUE(World::isQuitting());
}

// Uses no fixture, so no recording SDK is installed and the native side loaded from the file is
// the one in use. Initialising twice keeps the same host object, a value that is set is dropped,
// and a question gets an empty text.
TEST(SDKChannelTest, WithoutANativeSDKNothingIsAnswered) {
    testing::TemporaryFolder folder;
    Files::write(folder / "sdk.json", R"({"available": false})");
    NativeSide::load(folder / "sdk.json");
    Tolvane::SDKProxyManager::Initialize();
    const Ref<SceneObject> host = Tolvane::SDKProxyManager::go();
    Tolvane::SDKProxyManager::Initialize();
    EXPECT_EQ(Tolvane::SDKProxyManager::go(), host);
    Tolvane::SDKProxyManager::Set("RoleName", "Ada");
    EXPECT_EQ(NativeSide::get("RoleName"), "");
    EXPECT_EQ(Tolvane::SDKProxyManager::Get("VersionName"), "");
}

}  // namespace
}  // namespace dorvo
