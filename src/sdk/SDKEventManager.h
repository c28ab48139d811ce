/*
 * Gives the commands and values of the native SDK named static methods, so that the rest of the
 * game needs no knowledge of event names and keys. Commands go through Send, questions and
 * settings through the private Get and Set, and all three hand over to SDKProxyManager. The class
 * has no state: it remembers no handle, path or answer. A command returns without an outcome,
 * whereas a question returns its answer as text. Apart from a few numbers and flags the parameters
 * are texts of one type, so the compiler can't tell when two are swapped.
 */
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo::Tolvane {

/// The vocabulary of the publisher's SDK: every command with its keys in their order, and every value that is asked or
/// set. Odd spellings are what the other side knows. The replies arrive at `SDK`.
class SDKEventManager {
public:
    using Text = const std::optional<std::string>&;  // in a command, an absent one travels as null
    using Fields = std::vector<std::pair<std::string, Value>>;

    /// A command with its data in order; without data it carries an empty text.
    static void Send(const std::string& eventName, const Fields& data = {});

    // For the scripts: any command and any value. The data is written "key*value^key*value".
    static void SDK_Send(const std::string& eventName, Text eventData);
    // Reaches a value by its bare key. An unknown key isn't caught here, and questions with an
    // argument, such as the progress of an upload, can't be put this way.
    static std::string SDK_Get(const std::string& key);
    static void SDK_Set(const std::string& key, Text value);

    /// The last three are left out when they are empty.
    static void Init(Text is_in_review_state, Text is_use_https, Text is_use_review_url, Text sdk_type, Text isMainLand,
                     Text twitter_redirect_url, Text is_pre_status, Text fb_permissions, Text customer_email,
                     Text open_third_login, Text rw_permission, Text close_permissondialog_again);
    // Cash and count are texts here, while SDK::ProxyPay takes a float and an integer, so the
    // numbers have to be written out before this call. Twelve texts stand in a row: a swapped
    // roleId and serverId would compile.
    static void Recharge(Text cash, Text callbackInfo, Text callbackUrl, Text count, Text orderNo, Text productId,
                         Text shopImageName, Text roleId, Text roleName, Text roleLevel, Text serverId,
                         Text serverName);
    /// The SDK calls English "us".
    static void SetLanguage(Text language);
    static void ShowAccountManager() { ShowUserHome(); }

    // The account and the store.
    static void SaveGameInfo(Text info) { Send("saveGameInfo", {{"info", info}}); }
    static void UpdataScore(Text userScore, Text topId) {
        Send("doUpdataScore", {{"userScore", userScore}, {"topId", topId}});
    }
    // Returns before the player has logged in. The outcome reaches the game later, through the
    // OnLogin methods of SDK.
    static void Login() { Send("doLogin"); }
    static void Logout() { Send("doLogout"); }
    static void Exit() { Send("doExit"); }

    // Sharing and pictures.
    static void Share(Text title, Text msg, Text url, Text imgUrl, Text imgUrlType, Text shareType) {
        Send("doShare", {{"title", title},
                         {"msg", msg},
                         {"url", url},
                         {"imgUrl", imgUrl},
                         {"imgUrlType", imgUrlType},
                         {"shareType", shareType}});
    }
    static void FaceBookShare(Text contentUrl, Text localImagePath) {
        // The keys text and imgUrl go out empty, so the caller can choose only the link and the
        // local picture, whose key is imagePath.
        Send("faceBookShare",
             {{"text", ""}, {"imgUrl", ""}, {"contentUrl", contentUrl}, {"imagePath", localImagePath}});
    }
    static void TwitterShare(Text title, Text url, Text sharePath) {
        Send("twitterShare", {{"title", title}, {"url", url}, {"sharePath", sharePath}});
    }
    static void PickPhotoWithCrop(Text quality, Text value) {
        // Differs from PickPhoto in the command alone. Quality goes through as given: the rule of
        // SDK::proxyOpenMultiPicker, by which 8 means 80 percent, isn't applied here.
        Send("doPickPhotoWithCrop", {{"quality", quality}, {"value", value}});
    }
    static void PickPhoto(Text quality, Text value) { Send("doPickPhoto", {{"quality", quality}, {"value", value}}); }
    static void MultiPickerPhoto(Text maxCount, Text quality, Text value) {
        Send("doMultiPickerPhoto", {{"maxCount", maxCount}, {"quality", quality}, {"value", value}});
    }
    static void CleanPickerTempFiles() { Send("doCleanPickerTempFiles"); }

    // Voice messages.
    static void DoVoiceRecordStart(Text path, bool enabledEnc) {
        // The flag travels as the number 1 or 0, not as a boolean. SDK::flag33, which has every
        // recording encrypted, isn't consulted here, so it counts only if the caller has put it
        // into enabledEnc.
        Send("doVoiceRecordStart", {{"path", path}, {"encrypt", enabledEnc ? 1 : 0}});
    }
    static void DoVoiceRecordStop() { Send("doVoiceRecordStop"); }
    static void DoVoiceUpload(Text uploadUrl, Text serverPath) {
        Send("doVoiceUpload", {{"uploadUrl", uploadUrl}, {"serviceSavePath", serverPath}});
    }
    static void DoVoicePlay(Text path) { Send("doVoicePlay", {{"path", path}}); }
    static void DoVoicePlayStop() { Send("doVoicePlayStop"); }
    static void DoVoiceTranslate(Text key) { Send("doVoiceTranslate", {{"key", key}}); }
    static void DoVoiceDownload(Text path, Text downloadUrl, bool encrypt) {
        // Whether a recording is encrypted isn't remembered from DoVoiceRecordStart, so the caller
        // states it again for each download.
        Send("doVoiceDownload", {{"path", path}, {"downloadUrl", downloadUrl}, {"encrypt", encrypt ? 1 : 0}});
    }

    // The SDK's own checks and notices.
    static void ShowRealNameRegister(Text isForce) { Send("doShowRealNameRegister", {{"isForce", isForce}}); }
    static void ShowAntiAddictionQuery(Text isForce) { Send("doShowAntiAddictionQuery", {{"isForce", isForce}}); }
    static void ErrorStorage() { Send("doErrorStorage"); }
    static void CheckVersion() { Send("doCheckVersion"); }
    static void ShowAnnouncement() { Send("doShowAnnouncement"); }

    // Screen recordings.
    static void StartRecRecord(Text path, Text env) { Send("startRecRecord", {{"path", path}, {"env", env}}); }
    static void StopRecRecord() { Send("stopRecRecord"); }
    static void UploadRecRecord(Text uploadUrl, Text nativePath) {
        // Returns no handle. GetRecUploadProgress and CancelRecRecord need one, so the caller has
        // to get it elsewhere and keep it, as this class doesn't.
        Send("doUploadRecRecord", {{"uploadUrl", uploadUrl}, {"nativePath", nativePath}});
    }
    static void CancelRecRecord(Text handle) { Send("doCancelRecRecord", {{"handle", handle}}); }

    // The device, its permissions, and the SDK's screens.
    static void ScanMediaToPhoto(Text path) { Send("doScanMediaToPhoto", {{"path", path}}); }
    static void ShowUserHome() { Send("doShowUserHome"); }
    static void OpenDataStation(Text headURL, Text sex, Text openURL, bool isCheckIdentity) {
        // The keys headurl and openurl are in small letters, though the parameters have capitals.
        // The way back is SDK::doCloseDataStation, which the native side calls.
        Send("doOpenDataStation",
             {{"headurl", headURL}, {"sex", sex}, {"openurl", openURL}, {"isCheckIdentity", isCheckIdentity ? 1 : 0}});
    }
    static void ShowFloat(Text type) { Send("doShowFloat", {{"type", type}}); }
    static void DoCheckObb() { Send("doCheckObb"); }
    static void UpdateRoleRealNameAuth(Text strAuthStatus) {
        // Sends the state as a command, under authState. SetRoleRealNameAuth sets the value
        // RoleRealNameAuth instead; neither of the two calls the other.
        Send("setRoleRealNameAuth", {{"authState", strAuthStatus}});
    }
    // Gives no answer to its caller; HasSelfPermissions is the question that returns one. An
    // absent list is null here but an empty text there.
    static void doCheckPermissions(Text permissions) { Send("doCheckPermissions", {{"permissions", permissions}}); }
    static void doOpenPermissionSetting() { Send("doOpenPermissionSetting"); }
    static void doCheckRequisitePermissions() { Send("doCheckRequisitePermissions"); }
    static void gameCollectReportData(Text s, Text url) {
        // The text s goes under the key gameCollecData; correcting that spelling would send a
        // field the other side doesn't know.
        Send("doGameCollectReportData", {{"gameCollecData", s}, {"reportUrl", url}});
    }
    static void photoScanQR(Text imagePath) { Send("doPhotoScanQR", {{"imagePath", imagePath}}); }
    static void StartSmartService(Text url, Text color) {
        Send("doStartSmartService", {{"ssurl", url}, {"themeColor", color}});
    }

    // Invitations and their rewards.
    static void awardInviteActive(Text inviteCode) {
        // Each award command carries a fixed mouseEvent of its own beside its event name, so a new
        // one needs both.
        Send("doAwardInviteActive", {{"mouseEvent", "mouseInviteActive"}, {"inviteCode", inviteCode}});
    }
    static void awardInviteInfo() { Send("doAwardInviteInfo", {{"mouseEvent", "mouseInviteInfo"}}); }
    static void awardTake(Text taskId) { Send("doAwardTake", {{"mouseEvent", "mouseAwardTake"}, {"taskId", taskId}}); }
    static void awardInfo() { Send("doAwardInfo", {{"mouseEvent", "mouseAwardInfo"}}); }
    // Here mouseEvent is mouseOfflineRoleList, which can't be worked out from the name of the
    // command.
    static void awardInviteRole() { Send("doAwardInviteRole", {{"mouseEvent", "mouseOfflineRoleList"}}); }
    static void ShowDeleteAccount(Text isShowDeleteAccount) {
        Send("doShowDeleteAccount", {{"isShowDeleteAccount", isShowDeleteAccount}});
    }

    // Tracking.
    static void AppflyerTrackLoginEvent() { Send("doAppflyerTrackLoginEvent"); }
    static void AppflyerTrackCompleteRegistration() { Send("doAppflyerTrackCompleteRegistration"); }
    static void AppflyerTrackCreateRoleEvent() { Send("doAppflyerTrackCreateRoleEvent"); }
    static void AppflyerTrackLevelEvent(Text level) { Send("doAppflyerTrackLevelEvent", {{"level", level}}); }
    static void AppflyerTrackPurchaseEvent(Text money, Text contentType, Text contentId, Text currency) {
        Send("doAppflyerTrackPurchaseEvent",
             {{"money", money}, {"contentType", contentType}, {"contentId", contentId}, {"currency", currency}});
    }
    static void AppflyerTrackSelfDefine(Text eventName) {
        // The name of the command is fixed, so the event that the caller defines travels inside
        // the data, as selfEventName. AdjustTrackSelfDefine uses the same key for its strValue.
        Send("doAppflyerTrackSelfDefine", {{"selfEventName", eventName}});
    }
    static void AppflyerTrackUpdateEvent(Text contentId) {
        Send("doAppflyerTrackUpdateEvent", {{"contentId", contentId}});
    }
    static void AdjustTrackSelfDefine(Text strValue) { Send("doAdjustTrackSelfDefine", {{"selfEventName", strValue}}); }
    static void PartyLogin(Text loginId) { Send("doPartyLogin", {{"loginId", loginId}}); }
    static void PartyRegister(Text signInId) { Send("doPartyRegister", {{"signInId", signInId}}); }
    static void PartyBuy(Text itemName, Text itemPrice, Text currency) {
        Send("doPartyBuy", {{"itemName", itemName}, {"itemPrice", itemPrice}, {"currency", currency}});
    }
    static void PartyLevel(Text levelId) { Send("doPartyLevel", {{"levelId", levelId}}); }
    static void PartySetGooglePlayAdIdFunction(Text adid, Text flag) {
        Send("doPartySetGooglePlayAdId", {{"adid", adid}, {"flag", flag}});
    }
    static void PartyCustomEvent(Text key, Text value) { Send("doPartyCustomEvent", {{"key", key}, {"value", value}}); }
    // Has the same data as PartyCustomEvent; the command alone tells a parameter from an event.
    static void PartyCustomParam(Text key, Text value) { Send("doPartyCustomParam", {{"key", key}, {"value", value}}); }
    static void PartyDisableAdOptimize() { Send("doPartyDisableAdOptimize"); }
    static void FBTrackLevel(Text level) { Send("doFBTrackLevel", {{"level", level}}); }
    static void FBTrackBuy(Text price, Text currency) {
        // Sends doFBTrackBuy alone. A purchase meant for several trackers needs
        // AppflyerTrackPurchaseEvent and PartyBuy as separate calls.
        Send("doFBTrackBuy", {{"price", price}, {"currency", currency}});
    }
    static void FBRegisterCompleted() { Send("doFBRegisterCompleted"); }

    // The role, whose facts are set before.
    static void EnterGame() { Send("updateRoleInfo", {{"Name", "EnterGame"}}); }
    // EnterGame, CreateRole and LevelChange share the command updateRoleInfo and differ only in
    // Name, which for a new level is statistic_level_event. None of them carries the role's facts.
    static void CreateRole() { Send("updateRoleInfo", {{"Name", "CreateRole"}}); }
    static void LevelChange() { Send("updateRoleInfo", {{"Name", "statistic_level_event"}}); }

    // Communities.
    static void NaverBind() { Send("doNaverBind"); }
    static void QueryNaverBindStatus() { Send("doQueryNaverBindStatus"); }
    static void OpenCafeForum() { Send("doOpenCafeForum"); }
    static void NaverPostArticle(Text strImagePath) { Send("doNaverPostArticle", {{"imagePath", strImagePath}}); }

    // The start and its reports.
    static void ServerLogin(Text serverId) { Send("doServerLogin", {{"ServerID", serverId}, {"serverId", serverId}}); }
    static void CloseSplash() { Send("doCloseSplash"); }
    static void CertificationState(Text age) { Send("doCertificationState", {{"age", age}}); }
    static void CheckDomain(Text info) { Send("checkDomain", {{"info", info}}); }
    static void CheckToken(Text strTokenJson) { Send("doCheckToken", {{"tokenJson", strTokenJson}}); }
    static void VQBStatisticsRegister(Text userId, Text time, Text loginPlatform) {
        Send("doVQBStatisticsRegister", {{"userId", userId}, {"time", time}, {"loginPlatform", loginPlatform}});
    }
    static void VQBStatisticsTransaction(Text userId, Text time, Text loginPlatform, Text transactionId, Text type,
                                         Text cash, Text currency, Text desc) {
        Send("doVQBStatisticsTransaction", {{"userId", userId},
                                            {"time", time},
                                            {"loginPlatform", loginPlatform},
                                            {"transactionId", transactionId},
                                            {"type", type},
                                            {"cash", cash},
                                            {"currency", currency},
                                            {"desc", desc}});
    }
    static void CollectNetworkError(Text errorCode, Text errorInfo, Text errorUrl) {
        Send("doNetworkError", {{"errorCode", errorCode}, {"errorInfo", errorInfo}, {"errorUrl", errorUrl}});
    }
    // The body adds isMainLand, a field that the caller can neither pass nor leave out.
    // CollectGameStart does the same.
    static void CollectGameDownload(Text eventType, Text patchId, Text processState, Text errorCode, Text errorInfo,
                                    Text url, Text extraParams);
    static void CollectGameStart(Text eventId, Text startUpType, Text errorCode, Text errorInfo, Text url,
                                 Text extraParams);
    /// Behaviour records don't leave the device.
    static void CollectGameBehaviour(Text eventType, Text moduleId, Text pageId, Text buttonId, Text extraParams,
                                     Text type, Text errorCode, Text errorInfo) {}

    // What the device is asked.
    static std::string GetChannelCode() { return Get("ChannelCode"); }
    // SDK::GetChannelVersion keeps the answer once it has one; this asks anew with every call.
    static std::string GetChannelVersion() { return Get("ChannelVersion"); }
    static std::string GetCrashReportId() { return Get("CrashReportId"); }
    static std::string GetIMEI() { return Get("DeviceID"); }
    // Puts the same question as GetIMEI: both ask for the value DeviceID, so neither serves as a
    // check on the other.
    static std::string GetDeviceID() { return Get("DeviceID"); }
    static std::string GetDeviceMac() { return Get("DeviceMac"); }
    // The answer is the raw text; SDK::isEmulator is the one that gives a bool.
    static std::string GetIsEmulator() { return Get("IsEmulator"); }
    static std::string GetGameInfo() { return Get("GameInfo"); }
    static std::string GetDeviceModel() { return Get("DeviceModel"); }
    static std::string GetSystemVersion() { return Get("SystemVersion"); }
    static std::string GetArParams() { return Get("ArParams"); }
    static std::string GetAdCode() { return Get("AdCode"); }
    // A text, not a number: SDK::GetPower gives an integer in percent, with 0 for no answer.
    static std::string GetBatteryLevel() { return Get("BatteryLevel"); }
    static std::string GetVersionName() { return Get("VersionName"); }
    static std::string GetDeviceLanguage() { return Get("DeviceLanguage"); }
    static std::string GetSdkParams() { return Get("SdkParams"); }
    static std::string GetSDAvailableSize() { return Get("SDAvailableSize"); }
    static std::string GetSDTotalSize() { return Get("SDTotalSize"); }
    static std::string GetRecRecordState() { return Get("RecRecordState"); }
    static std::string GetRecLastVideoDuration() { return Get("RecLastVideoDuration"); }
    static std::string GetRecLastVideoFileSize() { return Get("RecLastVideoFileSize"); }
    // The handle goes along as the argument of the question, so the caller names the upload it
    // means each time.
    static std::string GetRecUploadProgress(Text handle) { return Get("RecUploadProgress", handle); }
    static std::string HasSelfPermissions(Text permissions) { return Get("HasSelfPermissions", permissions); }
    static std::string HasRequisiteSelfPermissions() { return Get("HasRequisiteSelfPermissions"); }
    static std::string GetObbPath() { return Get("ObbPath"); }
    static std::string GetObbPatchPath() { return Get("ObbPatchPath"); }
    static std::string GetProjectId() { return Get("ProjectId"); }
    static std::string GetVersionCode() { return Get("VersionCode"); }
    static std::string GetCrcValue() { return Get("CrcValue"); }
    static std::string GetFirstReportTime() { return Get("FirstReportTime"); }
    static std::string GetSDKUid() { return Get("SDKUid"); }

    // What it is told.
    static void SetObbCount(std::int32_t count) { Set("ObbCount", std::to_string(count)); }
    static void useRGX(Text value) { Set("useRGX", value); }
    static void SetCallbackInfo(Text value) { Set("CallbackInfo", value); }
    static void SetRoleRealNameAuth(Text value) { Set("RoleRealNameAuth", value); }
    // Role facts are set one at a time, each by a call of its own, and go before the command that
    // reports them. For a rise to level 31 that means SetRoleLevel("31") first and LevelChange()
    // after it.
    static void SetRoleName(Text value) { Set("RoleName", value); }
    static void SetRoleId(Text value) { Set("RoleId", value); }
    static void SetRoleLevel(Text value) { Set("RoleLevel", value); }
    static void SetServerID(Text value) { Set("ServerID", value); }
    static void SetServerName(Text value) { Set("ServerName", value); }
    // The balance is an integer in SDK::ProxyGameLogin but a text here, so 250 has to be handed
    // over as "250".
    static void SetRoleBalance(Text value) { Set("RoleBalance", value); }
    static void SetRoleVip(Text value) { Set("RoleVip", value); }
    static void SetRolePartyId(Text value) { Set("RolePartyId", value); }
    static void SetRoleParty(Text value) { Set("RoleParty", value); }
    static void SetRoleProfession(Text value) { Set("RoleProfession", value); }
    static void SetRoleCreateTime(Text value) { Set("RoleCreateTime", value); }
    static void SetRoleLevelChangeTime(Text value) { Set("RoleLevelChangeTime", value); }

private:
    // Private, so scripts come by SDK_Get, which logs the key. The named questions above call this
    // directly, and this class writes no log line for them.
    static std::string Get(const std::string& key);
    // Passes a second argument on even when it is empty, so Get(key, absent) isn't the same call
    // as Get(key).
    static std::string Get(const std::string& key, Text argument);
    // Turns an absent value into an empty text before passing it on, so the other side can't tell
    // a missing fact from an empty one.
    static void Set(const std::string& key, Text value);
};

}  // namespace dorvo::Tolvane
