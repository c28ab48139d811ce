/*
 * Lists texts for requests, for the collectors' reports and for results, as constants without any
 * logic. Several texts, such as "doInit", "doLogin" and "doPay", are the same as in ProxyEvent, so
 * a change to one of them concerns both structs.
 */
#pragma once

namespace dorvo::Tolvane {

/// The names and result codes that the account service and the collectors use.
struct ProxyEvent2 {
    static constexpr const char* SDK_CLOSE_SPLASH = "doCloseSplash";
    static constexpr const char* SDK_SET_LANGUAGE = "setLanguage";
    static constexpr const char* SDK_INIT = "doInit";
    static constexpr const char* SDK_UPDATE = "doCheckUpdate";
    static constexpr const char* SDK_LOGIN = "doLogin";
    static constexpr const char* SDK_REGISTER = "doRegister";
    static constexpr const char* SDK_LOGOUT = "doLogout";
    static constexpr const char* SDK_SHARE = "doShare";
    static constexpr const char* SDK_PAY = "doPay";
    static constexpr const char* SDK_EXIT = "doExit";
    static constexpr const char* SDK_CHECK_REQUISITE_PERMISSIONS = "doCheckRequisitePermissions";
    static constexpr const char* SDK_OPEN_PERMISSION_SETTING = "doOpenPermissionSetting";
    static constexpr const char* SDK_CHECK_OBB = "doCheckObb";
    // The same text as ProxyEvent::SDK_REAL_NAME_REGISTER, under another constant name.
    static constexpr const char* SDK_SHOW_REALNAME_REGISTER = "doShowRealNameRegister";
    static constexpr const char* SDK_ATTRIBUTION_TRACK_SELF_DEFINE = "doAppflyerTrackSelfDefine";
    // The collectors' names follow no common pattern: some begin with "collect", others with "do",
    // so a prefix can't be used to pick them out.
    static constexpr const char* SDK_COLLECT_STARTUP = "collectGameStart";
    static constexpr const char* SDK_COLLECT_PATCH = "collectGameDownload";
    static constexpr const char* SDK_COLLECT_EXCEPTION = "doNetworkError";
    static constexpr const char* SDK_COLLECT_PAGE = "doPageEvent";
    static constexpr const char* SDK_COLLECT_FULL = "collectGameBehaviour";

    static constexpr const char* CODE_SUCCESS = "100";
    static constexpr const char* CODE_ERROR = "101";
    // Equal to CODE_ERROR: whoever gets "101" can't tell from it whether the user cancelled or the
    // request failed.
    static constexpr const char* CODE_CANCEL = "101";
    static constexpr const char* CODE_REALNAME_ADULT = "200";
    static constexpr const char* CODE_REALNAME_NONAGE = "201";
    static constexpr const char* CODE_REALNAME_UNAUTHOR = "202";
    static constexpr const char* UPDATE_START = "update_1";
    static constexpr const char* UPDATE_COMPLETE = "update_2";
    static constexpr const char* EVENT_OPEN = "event_open";
};

}  // namespace dorvo::Tolvane
