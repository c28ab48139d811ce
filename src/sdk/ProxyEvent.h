/*
 * Gives the texts by which a native reply is recognised, and the helpers that fill in and test its
 * outcome. The names say which request a reply belongs to, the codes how it went. ResultSuccess
 * and ResultFailed write a code into a reply, and IsSuccess reads it back, so they have to agree
 * on CODE_SUCESS.
 */
#pragma once
#include <string>

#include "base/JsonObject.h"

namespace dorvo::Tolvane {

/// The names and result codes of the native SDK's replies.
struct ProxyEvent {
    // These are plain character pointers. Compare them with a std::string, since == between two
    // pointers compares addresses and not the text.
    static constexpr const char* SDK_CHECK_OBB = "doCheckObb";
    static constexpr const char* SDK_SAVE_REC = "doSaveRec";
    // The text can differ a good deal from the constant's name, here and in SDK_REPAIR_PAY for
    // instance, so search for both when tracing a reply.
    static constexpr const char* SDK_MOUSE_GET_INVITE_CODE = "doAwardInviteInfo";
    static constexpr const char* SDK_MOUSE_ACTIVE_INVITE_CODE = "doAwardInviteActive";
    static constexpr const char* SDK_MOUSE_QUERY_ROLE_LIST = "doAwardInviteRole";
    static constexpr const char* SDK_PICK_IMAGE = "doPickImage";
    static constexpr const char* SDK_MULTI_PICK_IMAGE = "doMultiPickImage";
    static constexpr const char* SDK_REAL_NAME_REGISTER = "doShowRealNameRegister";
    static constexpr const char* SDK_VOICE_RECORD = "doVoiceRecord";
    static constexpr const char* SDK_VOICE_TRANSLATE = "doVoiceTranslate";
    static constexpr const char* SDK_VOICE_UPLOAD = "doVoiceRecordUpload";
    static constexpr const char* SDK_VOICE_PLAY = "doVoicePlay";
    static constexpr const char* SDK_SPLASH_FINISHED = "sdkSplashFinished";
    static constexpr const char* SDK_INIT = "doInit";
    static constexpr const char* SDK_UPDATE = "doCheckUpdate";
    static constexpr const char* SDK_LOGIN = "doLogin";
    static constexpr const char* SDK_REGISTER = "doRegister";
    // A different reply from SDK_LOGIN: its text is "doSdkLogin", not "doLogin".
    static constexpr const char* SDK_LOGIN_NO_DATA = "doSdkLogin";
    static constexpr const char* SDK_LOGOUT = "doLogout";
    static constexpr const char* SDK_GAME_ASSISTANT_LOGIN = "doGameAssistantLogin";
    static constexpr const char* SDK_TOURIST_TURN = "doTouristsTurn";
    static constexpr const char* SDK_PAY = "doPay";
    static constexpr const char* SDK_EXIT = "doExit";
    static constexpr const char* SDK_FOREIGN_GAME_AREA_INFO = "doForeignGameAreaInfo";
    static constexpr const char* SDK_FOREIGN_FB_LOGIN_CALLBACK = "doForeignFBLoginCallBack";
    static constexpr const char* SDK_FB_SHARE_EVENT = "faceBookShare";
    static constexpr const char* SDK_DO_NAVER_BIND = "doNaverBind";
    static constexpr const char* SDK_DO_OPEN_CAFA_FORUM = "doOpenCafeForum";
    static constexpr const char* SDK_DO_QUERY_NAVER_BIND_STATUS = "doQueryNaverBindStatus";
    static constexpr const char* SDK_DO_NAVER_SCREENSHOTS = "doNaverScreenshots";
    static constexpr const char* SDK_DO_NAVER_POST_ARTICLE = "doNaverPostArticle";
    static constexpr const char* SDK_SEND_SERVER_INFO = "doSendServerInfo";
    static constexpr const char* SDK_CHECK_REQUISITE_PERMISSIONS = "doCheckRequisitePermissions";
    static constexpr const char* SDK_CHECK_PERMISSIONS = "doCheckPermissions";
    static constexpr const char* SDK_DO_LEADLOGIN = "doLeadLogin";
    static constexpr const char* SDK_SHARE = "doShare";
    static constexpr const char* SDK_REPAIR_PAY = "doSupplyIAP";

    // The real-name codes are results of their own: IsSuccess answers false for "200", although it
    // isn't CODE_ERROR either.
    static constexpr const char* CODE_REALNAME_ADULT = "200";
    static constexpr const char* CODE_REALNAME_NONAGE = "201";
    static constexpr const char* CODE_REALNAME_UNAUTHOR = "202";
    static constexpr const char* CODE_SUCESS = "100";
    static constexpr const char* CODE_ERROR = "101";
    // Has the same text as CODE_ERROR, so the code alone can't tell a cancelled request from a
    // failed one. A switch or table keyed by code can hold only one of the two.
    static constexpr const char* CODE_CANCEL = "101";
    static constexpr const char* CODE_GOOGLE_ERROR = "103";

    // Inline, so the whole program shares one flag, which starts as false.
    static inline bool RECEIVE_SDK_SPLASH_FINISHED = false;

    // Each makes a reply of `jsonObj`, and answers it. `objInfo` is a JSON object, or empty for none.
    static Ref<JsonObject> ResultSuccess(const Ref<JsonObject>& jsonObj, const std::string& msg,
                                         const std::string& objInfo);
    // Changes `jsonObj` itself and returns the same object; an "eventData" it already had is
    // replaced.
    static Ref<JsonObject> ResultFailed(const Ref<JsonObject>& jsonObj, const std::string& msg);
    static bool IsSuccess(const Ref<JsonObject>& jsonObj);
    // Compares the characters, as the left side is a std::string; only exactly "100" counts.
    static bool IsSuccess(const std::string& code) { return code == CODE_SUCESS; }
};

}  // namespace dorvo::Tolvane
