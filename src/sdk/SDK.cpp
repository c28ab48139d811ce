/*
 * Presents the native SDK to the game as one component that lasts across scenes. Calls go out in
 * two ways: through Commands, and through callActivity to the host activity, which answers an
 * empty text until init has found that there is one. Several answers are kept after the first
 * question, so later calls don't cross to the native side. Commands about a role first set its
 * values one by one and then announce the event. describe registers all this by name, together
 * with the callbacks through which replies come in.
 */
#include "sdk/SDK.h"

#include "base/JsonObject.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoEventEnum.h"
#include "engine/files/Folders.h"
#include "engine/files/Preferences.h"
#include "engine/log/Secrets.h"
#include "engine/object/Text.h"
#include "engine/platform/NativeSide.h"
#include "engine/platform/Platform.h"
#include "sdk/CollectionManager.h"
#include "sdk/SDKEventManager.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using Commands = Tolvane::SDKEventManager;

/// What the native recorder attaches to.
constexpr const char* runtimeLibrary = "libdorvo.so";

// Asks through `ask` just while `kept` is empty, so an empty answer isn't remembered and the next
// call asks again. `kept` is the caller's own field, and the reference returned points at it. The
// answer is logged in plain text, so values that need masking don't belong here.
const std::string& askOnce(std::string& kept, const char* name, std::string (*ask)()) {
    if (kept.empty()) {
        kept = ask();
        DorvoDebug::Log(name, kept);
    }
    return kept;
}

// Treats an absent text and an empty one alike.
bool isEmpty(SDK::Text text) { return !text || text->empty(); }

// Filled by position in the three callers below, so the order of the fields matters: name and id,
// or the two server texts, can be swapped without a compile error.
struct Role {
    SDK::Text name, id;
    std::int32_t level;
    SDK::Text serverId, serverName;
    std::int32_t balance, vip;
    SDK::Text unionName, createTime, upLvTime;
};
/// What a new role doesn't have yet.
struct Career {
    // Both are optional texts themselves, so there are two kinds of absence: no Career at all,
    // which sends neither, and a Career whose texts are absent, which still makes both calls.
    SDK::Text unionId, jobId;
};

// Passes the role's values on, one setter for each, but announces nothing: the caller follows up
// with EnterGame, LevelChange or CreateRole. Numbers are turned into texts on the way. `occasion`
// is only the label in the log.
void setRole(const char* occasion, const Role& role, const std::optional<Career>& career) {
    // The names of the role and of its union are logged by length alone, as players choose them;
    // keep it so when adding fields.
    DorvoDebug::Log(occasion, secrets::lengthOf(role.name.value_or("")), role.id, role.level, role.serverId,
                    role.serverName, role.balance, role.vip, secrets::lengthOf(role.unionName.value_or("")),
                    role.createTime, role.upLvTime);
    if (career) DorvoDebug::Log(occasion, career->unionId, career->jobId);
    Commands::SetRoleName(role.name);
    Commands::SetRoleId(role.id);
    Commands::SetRoleLevel(std::to_string(role.level));
    Commands::SetServerID(role.serverId);
    Commands::SetServerName(role.serverName);
    Commands::SetRoleBalance(std::to_string(role.balance));
    Commands::SetRoleVip(std::to_string(role.vip));
    // Without a career the setter isn't called at all, rather than called with an absent text. The
    // same goes for the profession below.
    if (career) Commands::SetRolePartyId(career->unionId);
    Commands::SetRoleParty(role.unionName);
    if (career) Commands::SetRoleProfession(career->jobId);
    Commands::SetRoleCreateTime(role.createTime);
    Commands::SetRoleLevelChangeTime(role.upLvTime);
}

// Only declared, so that using it with something other than a plain function pointer fails to
// compile.
template <auto function>
struct Forwarded;
// Deduces result and parameters from the function pointer itself, so a command's signature isn't
// written a second time.
template <class R, class... A, R (*function)(A...)>
struct Forwarded<function> {
    // Takes the component that an operation is called on and drops it, since the commands are
    // static. A command `R f(A)` thus becomes `R call(SDK&, A)`.
    static R call(SDK&, A... arguments) { return function(arguments...); }
};
/// A command or a question as an operation of the component.
template <auto function>
constexpr auto forwarded = &Forwarded<function>::call;

// Registers the commands that need no work in this class; those that do are registered in describe
// with a method of their own. The text on the left is the name that callers use and often differs
// from the command's, so renaming a command is harmless while changing the text breaks its
// callers.
void describeCommands(ClassOf<SDK>& it) {
    it.operation("ProxyLogin", forwarded<&Commands::Login>);
    it.operation("ProxyLogout", forwarded<&Commands::Logout>);
    it.operation("ProxyExit", forwarded<&Commands::Exit>);
    it.operation("ProxyUpLoadScore", forwarded<&Commands::UpdataScore>);
    it.operation("ShareToFaceBook", forwarded<&Commands::FaceBookShare>);
    it.operation("ShareToTwitter", forwarded<&Commands::TwitterShare>);
    it.operation("proxyVoiceRecordStop", forwarded<&Commands::DoVoiceRecordStop>);
    it.operation("proxyVoiceUpload", forwarded<&Commands::DoVoiceUpload>);
    it.operation("proxyVoicePlay", forwarded<&Commands::DoVoicePlay>);
    it.operation("proxyVoicePlayStop", forwarded<&Commands::DoVoicePlayStop>);
    it.operation("proxyVoiceTranslate", forwarded<&Commands::DoVoiceTranslate>);
    it.operation("DoVoiceDownload", forwarded<&Commands::DoVoiceDownload>);
    it.operation("proxyRealNameRegister", forwarded<&Commands::ShowRealNameRegister>);
    it.operation("proxyAntiAddictionQuery", forwarded<&Commands::ShowAntiAddictionQuery>);
    // Two names lead to the same command, this one and the next.
    it.operation("cleanImagePickerTempFiles", forwarded<&Commands::CleanPickerTempFiles>);
    it.operation("CleanPickerTempFiles", forwarded<&Commands::CleanPickerTempFiles>);
    it.operation("ScanMediaToPhoto", forwarded<&Commands::ScanMediaToPhoto>);
    it.operation("photoScanQR", forwarded<&Commands::photoScanQR>);
    it.operation("stopRecRecord", forwarded<&Commands::StopRecRecord>);
    it.operation("UploadRecRecord", forwarded<&Commands::UploadRecRecord>);
    it.operation("CancelRecRecord", forwarded<&Commands::CancelRecRecord>);
    it.operation("SetLanguage", forwarded<&Commands::SetLanguage>);
    it.operation("ShowUserHome", forwarded<&Commands::ShowUserHome>);
    it.operation("ShowAccountManager", forwarded<&Commands::ShowAccountManager>);
    it.operation("OpenDataStation", forwarded<&Commands::OpenDataStation>);
    it.operation("ShowFloat", forwarded<&Commands::ShowFloat>);
    it.operation("DoCheckObb", forwarded<&Commands::DoCheckObb>);
    it.operation("CheckVersion", forwarded<&Commands::CheckVersion>);
    it.operation("UpdateRoleRealNameAuth", forwarded<&Commands::UpdateRoleRealNameAuth>);
    it.operation("doCheckPermissions", forwarded<&Commands::doCheckPermissions>);
    it.operation("doOpenPermissionSetting", forwarded<&Commands::doOpenPermissionSetting>);
    it.operation("useRGX", forwarded<&Commands::useRGX>);
    it.operation("gameCollectReportData", forwarded<&Commands::gameCollectReportData>);
    it.operation("StartSmartService", forwarded<&Commands::StartSmartService>);
    it.operation("SDK_Set", forwarded<&Commands::SDK_Set>);
    it.operation("SDK_Send", forwarded<&Commands::SDK_Send>);
    it.operation("awardInviteActive", forwarded<&Commands::awardInviteActive>);
    it.operation("awardInviteInfo", forwarded<&Commands::awardInviteInfo>);
    it.operation("awardTake", forwarded<&Commands::awardTake>);
    it.operation("awardInfo", forwarded<&Commands::awardInfo>);
    it.operation("awardInviteRole", forwarded<&Commands::awardInviteRole>);
    it.operation("ShowDeleteAccount", forwarded<&Commands::ShowDeleteAccount>);
    it.operation("AppflyerTrackLoginEvent", forwarded<&Commands::AppflyerTrackLoginEvent>);
    it.operation("AppFlyerTrackRegisterEvent", forwarded<&Commands::AppflyerTrackCompleteRegistration>);
    it.operation("AppflyerTrackCreateRoleEvent", forwarded<&Commands::AppflyerTrackCreateRoleEvent>);
    it.operation("appflyerTrackLevelEvent", forwarded<&Commands::AppflyerTrackLevelEvent>);
    it.operation("AppflyerTrackPurchaseEvent", forwarded<&Commands::AppflyerTrackPurchaseEvent>);
    it.operation("appflyerTrackCustomEvent", forwarded<&Commands::AppflyerTrackSelfDefine>);
    it.operation("PartyLogin", forwarded<&Commands::PartyLogin>);
    it.operation("PartyRegister", forwarded<&Commands::PartyRegister>);
    it.operation("PartyBuy", forwarded<&Commands::PartyBuy>);
    it.operation("partyTrackLevelEvent", forwarded<&Commands::PartyLevel>);
    it.operation("FBTrackLevel", forwarded<&Commands::FBTrackLevel>);
    it.operation("FBRegisterCompleted", forwarded<&Commands::FBRegisterCompleted>);
    it.operation("PartySetGooglePlayAdIdFunction", forwarded<&Commands::PartySetGooglePlayAdIdFunction>);
    it.operation("AdjustTrackSelfDefine", forwarded<&Commands::AdjustTrackSelfDefine>);
    it.operation("NaverBind", forwarded<&Commands::NaverBind>);
    it.operation("QueryNaverBindStatus", forwarded<&Commands::QueryNaverBindStatus>);
    it.operation("OpenCafeForum", forwarded<&Commands::OpenCafeForum>);
    it.operation("ServerLogin", forwarded<&Commands::ServerLogin>);
    it.operation("NaverPostArticle", forwarded<&Commands::NaverPostArticle>);

    // From here on the operations are questions, whose answers the wrapper returns unchanged.
    it.operation("GetDeviceLanguage", forwarded<&Commands::GetDeviceLanguage>);
    it.operation("GetSdkParams", forwarded<&Commands::GetSdkParams>);
    it.operation("HasSelfPermissions", forwarded<&Commands::HasSelfPermissions>);
    it.operation("GetRecRecordState", forwarded<&Commands::GetRecRecordState>);
    it.operation("GetRecLastVideoDuration", forwarded<&Commands::GetRecLastVideoDuration>);
    it.operation("GetRecLastVideoFileSize", forwarded<&Commands::GetRecLastVideoFileSize>);
    it.operation("GetRecUploadProgress", forwarded<&Commands::GetRecUploadProgress>);
}

}  // namespace

// Set up at compile time, so it is already a valid empty reference when other static objects are
// being constructed.
constinit Ref<SDK> SDK::instance;

// Makes the first component the shared instance. A second one logs an error and leaves before it
// can replace the instance or register itself for callbacks.
void SDK::onCreated() {
    if (instance) return DorvoDebug::LogError("instance not is null");
    instance = Ref<SDK>(this);
    sceneObject().keepAcrossScenes();
    DorvoDebug::Log("SDK is created");
    // Has to come before ProxySetCallbackSceneObject: until init has set hasActivity_,
    // callActivity returns without calling, and the native side would never learn the name of this
    // scene object.
    init();
    if (!Platform::isEditor()) ProxySetCallbackSceneObject();
}

void SDK::onEnabled() {
    DorvoComponent::onEnabled();
    isPause = false;
}

// The argument isn't used; the state comes from flipping isPause. After onEnabled, the first call
// logs "SDK stop" and sets it to true, the next logs "SDK restart" and sets it back.
void SDK::onAppPause(bool) {
    DorvoDebug::Log("SDK isPause", isPause);
    DorvoDebug::Log(isPause ? "SDK restart" : "SDK stop");
    isPause = !isPause;
}

// Does nothing once m_sdkInitSuccess is set. Until then a repeated call sends Init again. The four
// arguments come from the caller, and the rest is taken from the remote version list and the
// CollectionManager.
void SDK::ProxyInit(Text inReview, Text useHttps, Text useReviewUrl, Text sdkType) {
    if (m_sdkInitSuccess) return;
    DorvoDebug::Log("ProxyInit", inReview, useHttps, useReviewUrl, sdkType);
    // Dereferenced at once, so DorvoCore::httpVersion must be filled before this is called.
    const VersionListVO& remote = *DorvoCore::httpVersion.get();
    const std::string isMainLand = Tolvane::CollectionManager::GetIsMainLand();
    // The callback address goes through secrets::address for the log, while Init below gets it in
    // full.
    DorvoDebug::Log("ProxyInit", isMainLand, secrets::address(remote.twitter_callback_url), remote.pre_status,
                    remote.fb_permissions, remote.customer_email, remote.open_third_login, remote.rw_permission,
                    remote.close_permissondialog_again);
    Commands::Init(inReview, useHttps, useReviewUrl, sdkType, isMainLand, remote.twitter_callback_url,
                   remote.pre_status, remote.fb_permissions, remote.customer_email, remote.open_third_login,
                   remote.rw_permission, remote.close_permissondialog_again);
}

// Facts --------------------------------------------------------------------------------------------------------------

std::string SDK::GetVersion() { return askOnce(version_, "GetVersion", Commands::GetVersionName); }
std::string SDK::GetChannelCode() { return askOnce(channelCode_, "GetChannelCode", Commands::GetChannelCode); }
std::string SDK::GetChannelVersion() {
    return askOnce(channelVersion_, "GetChannelVersion", Commands::GetChannelVersion);
}
// The name differs from the question: what is kept as mac is the answer to GetDeviceID.
std::string SDK::GetMac() { return askOnce(mac_, "GetMac", Commands::GetDeviceID); }
std::string SDK::GetImei() { return askOnce(imei_, "GetImei", Commands::GetIMEI); }
std::string SDK::GetAdCode() { return askOnce(adCode_, "GetAdCode", Commands::GetAdCode); }

// Keeps its answer as askOnce does, but is written out because askOnce would log the value
// unmasked.
std::string SDK::GetArParams() {
    if (arParams_.empty()) {
        arParams_ = Commands::GetArParams();
        DorvoDebug::Log("GetArParams", secrets::masked("ArParams", arParams_));
    }
    return arParams_;
}

std::string SDK::GetModel() {
    return askOnce(model_, "GetModel", [] {
        const std::string model = Commands::GetDeviceModel();
        // Joins model and system version, so model "M" and version "9" give "M|Android 9". The
        // fixed part in the middle means the result is never empty, so askOnce keeps it after the
        // first question, even if both answers were empty.
        return model + "|Android " + Commands::GetSystemVersion();
    });
}

// Asks on Android alone and only once. The optional tells "not asked yet" from a "false" that has
// been answered. Elsewhere it stays unset and the result is false.
bool SDK::isEmulator() {
    if (ToolUtils::isAndroid() && !isEmulator_.has_value()) {
        isEmulator_ = text::toLower(Commands::GetIsEmulator()) == "true";
        DorvoDebug::Log("isEmulator", *isEmulator_);
    }
    return isEmulator_.value_or(false);
}

// Not kept, unlike the facts above: each call asks anew.
std::string SDK::GetCrashReportID() {
    std::string id = Commands::GetCrashReportId();
    DorvoDebug::Log("GetCrashReportID", id);
    return id;
}

std::int32_t SDK::GetPower() {
    // An answer that isn't a number counts as 0, so a caller can't tell it from an empty battery.
    const std::int32_t power = text::to<std::int32_t>(Commands::GetBatteryLevel()).value_or(0);
    DorvoDebug::Log("GetPower", power);
    return power;
}

// With `kept`, an earlier positive number is returned without asking; otherwise the native side is
// asked and diskFreeNum updated.
double SDK::freeDiskSpace(bool kept) {
    if (kept && diskFreeNum > 0) return diskFreeNum;
    const std::string answer = Commands::GetSDAvailableSize();
    DorvoDebug::Log("SDAvailableSize", answer);
    // If the answer can't be read, the former number stays: with 512 stored and "n/a" as the
    // answer, 512 is stored again and returned.
    return diskFreeNum = text::to<double>(answer).value_or(diskFreeNum);
}

std::string SDK::SDK_Get(const std::string& key) {
    std::string answer = Commands::SDK_Get(key);
    // The key is passed to the masking along with the answer, so the log doesn't get the raw
    // answer; the caller does.
    DorvoDebug::Log("SDK_Get", key, secrets::masked(key, answer));
    return answer;
}

std::string SDK::getGameInfo() { return Commands::GetGameInfo(); }
void SDK::saveGameInfo(Text info) { Commands::SaveGameInfo(info); }

// The host activity --------------------------------------------------------------------------------------------------

void SDK::init() {
    // On a PC the flag keeps its value, so no calls to the activity are started from here.
    if (!ToolUtils::isPC()) hasActivity_ = true;
}

// Every call to the host activity in this file passes through here. Without an activity the answer
// is an empty text, which callers can't tell from an activity that answered with one.
std::string SDK::callActivity(const std::string& method, const std::vector<std::string>& arguments) {
    return hasActivity_ ? NativeSide::callActivity(method, arguments).toText() : "";
}

void SDK::ProxySetCallbackSceneObject() { callActivity("proxySetCallbackSceneObjectName", {sceneObject().name()}); }
void SDK::OnSdkExit() { callActivity("doExit", {DorvoVer::code_name()}); }
std::string SDK::GetSdcardPath() {
    return DorvoCore::isTest2() ? Folders::persistentData() : callActivity("GetSdcardPath");
}

std::string SDK::getCachePath() {
    // An empty answer isn't kept, so a call made before init doesn't spoil later ones.
    if (cachePath_.empty()) cachePath_ = callActivity("GetpersistentDataPath");
    return cachePath_;
}

void SDK::setLocalStorage(const std::string& key, const std::string& value) {
    // In the editor the value goes to the Preferences, which is where getLocalStorage reads it
    // there. The call to the activity follows in either case. Change the two methods together, or
    // a value is written to one place and looked up in another.
    if (ToolUtils::isEditor()) Preferences::setText(key, value);
    callActivity("setLocalStorage", {key, value});
}

std::string SDK::getLocalStorage(const std::string& key) {
    return ToolUtils::isEditor() ? Preferences::getText(key) : callActivity("getLocalStorage", {key});
}

// Commands -----------------------------------------------------------------------------------------------------------

void SDK::proxyErrorStorage() { Commands::ErrorStorage(); }

void SDK::ProxyPay(Text gameOrderNo, float cash, Text productId, std::int32_t count, Text callBackInfo,
                   Text callBackUrl, Text shopImageName, Text roleId, Text roleName, Text roleLevel, Text serverId,
                   Text serverName) {
    // Recorded before the order goes out, so that payInfoJson already describes this payment when
    // a reply arrives.
    recordPayment(gameOrderNo, cash, productId, count, callBackInfo, callBackUrl);
    // Recharge takes its arguments in another order than ProxyPay: the callback texts come before
    // the count and the order number. Nearly all are texts, so a mix-up compiles.
    Commands::Recharge(text::of(cash), callBackInfo, callBackUrl, std::to_string(count), gameOrderNo, productId,
                       shopImageName, roleId, roleName, roleLevel, serverId, serverName);
}

// Stores the payment as JSON in payInfoJson. There is room for one only: the next payment replaces
// it. The values keep the types they are given, so `cash` is a number here although Recharge gets
// it as text.
void SDK::recordPayment(const Value& order, const Value& cash, const Value& product, std::int32_t count,
                        const Value& callBackInfo, const Value& callBackUrl) {
    Ref<JsonObject> record = create<JsonObject>();
    record->set("gameOrderNo", order);
    record->set("cash", cash);
    record->set("productId", product);
    record->set("count", count);
    record->set("callBackInfo", callBackInfo);
    record->set("callBackUrl", callBackUrl);
    payInfoJson = record->Serialize();
}

void SDK::ProxyGameLogin(Text name, Text id, std::int32_t level, Text serverId, Text serverName, std::int32_t balance,
                         std::int32_t vip, Text unionName, Text createTime, Text upLvTime, Text unionId, Text jobId) {
    setRole("ProxyGameLogin", {name, id, level, serverId, serverName, balance, vip, unionName, createTime, upLvTime},
            Career{unionId, jobId});
    // Must follow setRole, which supplies the values that belong to this event.
    Commands::EnterGame();
}

void SDK::ProxyUpLv(Text name, Text id, std::int32_t level, Text serverId, Text serverName, std::int32_t balance,
                    std::int32_t vip, Text unionName, Text createTime, Text upLvTime, Text unionId, Text jobId) {
    setRole("ProxyUpLv", {name, id, level, serverId, serverName, balance, vip, unionName, createTime, upLvTime},
            Career{unionId, jobId});
    Commands::LevelChange();
}

// Passes no Career, so party id and profession aren't sent; the party's name still is, in the form
// of `unionName`.
void SDK::ProxyCreateRole(Text name, Text id, std::int32_t level, Text serverId, Text serverName, std::int32_t balance,
                          std::int32_t vip, Text unionName, Text createTime, Text upLvTime) {
    setRole("ProxyCreateRole", {name, id, level, serverId, serverName, balance, vip, unionName, createTime, upLvTime},
            std::nullopt);
    Commands::CreateRole();
}

// Corrects the picture's type, then chooses between sharing the picture alone and sharing
// everything together.
void SDK::proxyShare(Text title, Text des, Text url, Text imgUrl, Text imgType) {
    DorvoDebug::Log("proxyShare", secrets::lengthOf(title.value_or("")), secrets::lengthOf(des.value_or("")),
                    secrets::address(url.value_or("")), secrets::address(imgUrl.value_or("")), imgType);
    std::optional<std::string> type = imgType;
    // A leading "/" marks a local file, and its type has to be "0". So "/pic.png" with type "1" is
    // sent with "0", and so is one with no type, as an absent optional is also unequal to "0". A
    // web address keeps the type it came with.
    if (imgUrl && imgUrl->starts_with('/') && type != "0") {
        DorvoDebug::Log("proxyShare: the picture is a file, so its type is 0, not", type);
        type = "0";
    }
    // With nothing but a picture the call goes to proxyShareImage, with the corrected type and not
    // the original `imgType`.
    if (isEmpty(title) && isEmpty(des) && isEmpty(url) && !isEmpty(imgUrl)) return proxyShareImage(imgUrl, type);
    // The last argument names the kind of share: "2" here for the mixed one, "1" for a picture
    // alone and "0" for text alone in the two methods below.
    Commands::Share(title, des, url, imgUrl, type, "2");
}

void SDK::proxyShareImage(Text imgUrl, Text imgType) { Commands::Share("", "", "", imgUrl, imgType, "1"); }
// The same text serves as title and as description.
void SDK::proxyShareText(Text text) { Commands::Share(text, text, "", "", "", "0"); }

void SDK::ProxyTailor(bool isCrop, Text quality, Text value) {
    (isCrop ? Commands::PickPhotoWithCrop : Commands::PickPhoto)(quality, value);
    DorvoDebug::Log("ProxyTailor", isCrop, quality, value);
}

void SDK::proxyOpenMultiPicker(Text maxCount, Text quality, Text value) {
    // Missing or unreadable quality counts as 60. The wider type leaves room for the
    // multiplication below: the smallest 32-bit number times ten wouldn't fit into 32 bits.
    std::int64_t percent = text::to<std::int32_t>(quality.value_or("")).value_or(60);
    // Accepts a scale up to 10 as well as percentages: 8 becomes 80 and 10 becomes 100, while 11
    // stays 11. A real percentage of 10 or less therefore can't be asked for.
    if (percent <= 10) percent *= 10;
    Commands::MultiPickerPhoto(maxCount, std::to_string(percent), value);
    DorvoDebug::Log("proxyOpenMultiPicker", maxCount, percent, value);
}

void SDK::proxyVoiceRecordStart(Text path, bool enabledEnc) {
    // flag33 turns the option on for all recordings; a caller's false can't switch it off.
    Commands::DoVoiceRecordStart(path, flag33 || enabledEnc);
}
void SDK::startRecRecord(Text path) { Commands::StartRecRecord(path, runtimeLibrary); }

// Registers the class under names given as text, which callers depend on and the compiler can't
// check. A new method can't be reached by name until it has a line here.
void SDK::describe(ClassOf<SDK>& it) {
    it.extends<DorvoComponent>();
    describeCommands(it);
    it.operation("ProxyInit", &SDK::ProxyInit);
    it.operation("GetVersion", &SDK::GetVersion);
    it.operation("GetChannelCode", &SDK::GetChannelCode);
    it.operation("GetChannelVersion", &SDK::GetChannelVersion);
    it.operation("GetMac", &SDK::GetMac);
    it.operation("GetImei", &SDK::GetImei);
    it.operation("GetModel", &SDK::GetModel);
    it.operation("GetOS", &SDK::GetOS);
    it.operation("GetArParams", &SDK::GetArParams);
    it.operation("GetAdCode", &SDK::GetAdCode);
    it.operation("isEmulator", &SDK::isEmulator);
    it.operation("GetCrashReportID", &SDK::GetCrashReportID);
    it.operation("GetPower", &SDK::GetPower);
    it.operation("freeDiskSpace", &SDK::freeDiskSpace);
    it.operation("SDK_Get", &SDK::SDK_Get);
    it.operation("getGameInfo", &SDK::getGameInfo);
    it.operation("saveGameInfo", &SDK::saveGameInfo);
    it.operation("GetValueByKeyChain", &SDK::GetValueByKeyChain);
    it.operation("SaveValueByKeyChain", &SDK::SaveValueByKeyChain);
    it.operation("DelValueByKeyChain", &SDK::DelValueByKeyChain);
    it.operation("openUrl", &SDK::openUrl);
    it.operation("ProxySetCallbackSceneObject", &SDK::ProxySetCallbackSceneObject);
    it.operation("GetSdcardPath", &SDK::GetSdcardPath);
    it.operation("OnSdkExit", &SDK::OnSdkExit);
    it.operation("setLocalStorage", &SDK::setLocalStorage);
    it.operation("getLocalStorage", &SDK::getLocalStorage);
    it.operation("proxyErrorStorage", &SDK::proxyErrorStorage);
    it.operation("ProxyPay", &SDK::ProxyPay);
    it.operation("ProxyGameLogin", &SDK::ProxyGameLogin);
    it.operation("ProxyUpLv", &SDK::ProxyUpLv);
    it.operation("ProxyCreateRole", &SDK::ProxyCreateRole);
    it.operation("proxyShare", &SDK::proxyShare);
    it.operation("proxyShareImage", &SDK::proxyShareImage);
    it.operation("proxyShareText", &SDK::proxyShareText);
    it.operation("ProxyTailor", &SDK::ProxyTailor);
    it.operation("proxyOpenMultiPicker", &SDK::proxyOpenMultiPicker);
    it.operation("proxyVoiceRecordStart", &SDK::proxyVoiceRecordStart);
    it.operation("startRecRecord", &SDK::startRecRecord);

    // The callbacks for replies and native events begin here. onCreated tells the activity the
    // name of the scene object they are meant for.
    it.operation("proxyToGame", &SDK::proxyToGame);
    it.operation("nativeCodeToGame", &SDK::nativeCodeToGame);
    it.operation("OnAndroidKeyboard", &SDK::OnAndroidKeyboard);
    it.operation("doCloseDataStation", &SDK::doCloseDataStation);
    it.operation("SetPause", &SDK::SetPause);
    it.operation("SetResume", &SDK::SetResume);
    it.operation("OnInitSucceed", &SDK::OnInitSucceed);
    it.operation("OnInitFailed", &SDK::OnInitFailed);
    it.operation("OnLoginSuccess", &SDK::OnLoginSuccess);
    it.operation("OnLoginSuccessWithoutToken", &SDK::OnLoginSuccessWithoutToken);
    it.operation("OnLoginFailed", &SDK::OnLoginFailed);
    it.operation("OnLogout", &SDK::OnLogout);
    it.operation("OnPaySuccess", &SDK::OnPaySuccess);
    it.operation("OnPayFailed", &SDK::OnPayFailed);
    it.operation("OnGetGameArea", &SDK::OnGetGameArea);
    it.operation("getGameArea", &SDK::getGameArea);
    it.operation("OnSelectImagePath", &SDK::OnSelectImagePath);
    it.operation("onProxyOpenMultiPicker", &SDK::onProxyOpenMultiPicker);
    it.operation("getBytes", &SDK::getBytes);

    // Answers isEmulator as "1" or "0". The plus sign turns the lambda into a plain function
    // pointer, which works only as long as it captures nothing; the same holds for the lambdas
    // below.
    it.operation("GetMouNiQi", +[](SDK& sdk) { return std::string(sdk.isEmulator() ? "1" : "0"); });
    it.operation("ProxySetDebug", +[](SDK&, Value) {});
    it.operation("deleteImgTemp", +[](SDK&) {});
    it.operation("ReportToCrashReporter", +[](SDK& sdk) { sdk.GetChannelCode(); });
    it.operation(
        "FBTrackBuy2", +[](SDK&, Text price, Text currency) {
            DorvoDebug::Log("FBTrackBuy2", price, currency);
            Commands::FBTrackBuy(price, currency);
        });

    // These go straight to the activity under the same name, without a method in the class. Where
    // there is no activity they do nothing, and getAppJarVersion answers an empty text.
    it.operation("getAppJarVersion", +[](SDK&) { return callActivity("getAppJarVersion"); });
    it.operation("copyToClip", +[](SDK&, std::string text) { callActivity("copyToClip", {text}); });
    it.operation("proxyRefreshPicture", +[](SDK&, std::string path) { callActivity("proxyRefreshPicture", {path}); });
    it.operation(
        "forceResume", +[](SDK&) {
            DorvoDebug::Log("forceResume");
            callActivity("forceResume");
        });
    it.operation(
        "initGCloud", +[](SDK&) {
            DorvoDebug::Log("initGCloud");
            callActivity("initGCloud");
        });

    // The three native notices become events of the game. Their text argument has to be accepted
    // but is dropped, so listeners learn only that it happened.
    it.operation("onBackBtnPressed", +[](SDK&, Text) { sendAppEvent(DorvoEventEnum::onBackBtnClickEvent); });
    it.operation("OnSaveImageFail", +[](SDK&, Text) { sendAppEvent(DorvoEventEnum::OnSaveImageFail); });
    it.operation("OnSaveImageSucc", +[](SDK&, Text) { sendAppEvent(DorvoEventEnum::OnSaveImageSucc); });

    it.function("init", &SDK::init);
    it.function("getCachePath", &SDK::getCachePath);
    it.function("addMultJsonKey", &SDK::addMultJsonKey);
    it.variable("instance", &SDK::instance);
    it.variable("flag6", &SDK::flag6);
    it.variable("flag33", &SDK::flag33);
    it.variable("iosSelectImg_flag", &SDK::iosSelectImg_flag);
    // The same field that freeDiskSpace fills, so it holds the last number that could be read and
    // asks nothing itself.
    it.variable("diskFreeNum", &SDK::diskFreeNum);
    it.property("m_sdkInitSuccess", &SDK::m_sdkInitSuccess);
    it.property("flag12", &SDK::flag12);
    it.property("AndroidKeyboardHeight", &SDK::AndroidKeyboardHeight);
}
DORVO_CLASS(SDK);

}  // namespace dorvo
