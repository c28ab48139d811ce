/*
 * Names the numbers and texts that reports are made with, grouped by the kind of report; there is
 * no state or logic. `CollectionManager` passes the patch states to its patch collector's
 * `Report`. Each value is written out and not counted up, so a new constant doesn't shift the
 * others. The text constants are `const char*`: `==` between two of them compares addresses, so
 * compare them as `std::string`.
 */
#pragma once
#include <cstdint>

namespace dorvo::Tolvane {

/// What is reported of patch downloads: kinds, errors, and how far one has come.
struct PatchCollectionContants {
    static constexpr std::int32_t type_event_patch = 1;
    static constexpr std::int32_t type_event_wholepackage = 2;
    // A text, unlike the numeric types above it, so it can't be passed where those are expected.
    static constexpr const char* patches_xml_type_id = "-1";
    static constexpr std::int32_t patch_xml_parse_error = 100;
    static constexpr std::int32_t patch_xm_request_error = 101;

    // These go to `Report` as they are, so a changed number changes what the collector is given.
    // They are no strict sequence: a line switch (7) or a retry (8) can come before the finish
    // (3).
    static constexpr std::int32_t patch_download_start = 1;
    static constexpr std::int32_t patch_download_speed = 2;
    // `OnPatchDownloadFinish` sends the address as the extra text with this one, where the speed
    // report before it sends the speed.
    static constexpr std::int32_t patch_download_finsh = 3;
    static constexpr std::int32_t patch_crc_check = 4;
    static constexpr std::int32_t patch_install_success = 5;
    static constexpr std::int32_t patch_breakpoint_start = 6;
    static constexpr std::int32_t patch_line_switch = 7;
    static constexpr std::int32_t patch_download_retry = 8;
    static constexpr std::int32_t patch_download_failed = 9;
    // Stands for two failures, a wrong checksum and a failed check of the patches. Only the prefix
    // of the extra text tells them apart.
    static constexpr std::int32_t patch_crc_valid_fail = 10;
    // Doesn't follow on from 10; 11 and 12 have no name here.
    static constexpr std::int32_t patch_apply_fail = 13;
};

/// Which request a network error ended.
struct NetBehaviourExceptionContants {
    static constexpr std::int32_t net_first_request = 1;
    static constexpr std::int32_t net_serverlist_request = 2;
    static constexpr std::int32_t net_patches_request = 3;
    static constexpr std::int32_t net_proxylogin_request = 4;
    static constexpr std::int32_t net_createRole_request = 5;
    static constexpr std::int32_t net_rolename_request = 6;
    // From here on the names tell of timeouts and not of requests. 9 and 10 have no name here.
    static constexpr std::int32_t net_history_timeout = 7;
    static constexpr std::int32_t net_cdn_timeout = 8;
    static constexpr std::int32_t net_socket_timeout = 11;
};

/// The kinds of behaviour exceptions.
struct GameBehaviourExceptionContants {
    // Texts, because the leading zero counts: as a number, "01" would become 1.
    static constexpr const char* type_exec_server = "01";
    static constexpr const char* type_exec_active = "02";
    static constexpr const char* type_exec_crashreport = "80";
    static constexpr const char* type_exec_intedace = "81";
    static constexpr const char* type_exec_gameserver = "82";
    static constexpr const char* type_exec_staticres = "83";
};

/// The funnels of custom behaviour reports.
struct GameCustomBehaviourContants {
    static constexpr const char* beh_changeLine = "1";
    static constexpr const char* beh_downPKG = "2";
    static constexpr const char* beh_downPKG_error = "3";
    static constexpr const char* beh_parserPKG_finish = "4";
    static constexpr const char* beh_start_parserPKG_finish = "5";
    // The server list has its start, success and failure at "10" to "12", apart from the package
    // steps at "1" to "5".
    static constexpr const char* start_download_server_list = "10";
    static constexpr const char* download_succ_server_list = "11";
    static constexpr const char* download_fail_server_list = "12";
};

/// The numbers of the behaviour events.
struct GameCustomBehaviourEventContants {
    // Numbers, while the funnels above are texts, so the compiler refuses one in place of the
    // other. The text "10" and the number 10 both concern the server list download, but are
    // separate constants.
    static constexpr std::int32_t behEvt_enterGame = 1;
    static constexpr std::int32_t behEvt_downloadServerList = 10;
};

/// The pages and buttons whose clicks are reported.
struct PageCollectContants {
    static constexpr const char* page_init = "init_page";
    static constexpr const char* page_login = "login_page";
    static constexpr const char* page_lead = "lead_page";
    static constexpr const char* page_feedback = "feedback_page";
    // The text can't be derived from the constant's name: `btn_yes` is "btnYes", but `btn_start`
    // is "startBtn". Use the constant and don't build the text.
    static constexpr const char* btn_init = "btn_init";
    static constexpr const char* btn_yes = "btnYes";
    static constexpr const char* btn_no = "btnNo";
    static constexpr const char* btn_use_coznditions = "btnUseCoznditions";
    static constexpr const char* btn_privacy_right = "btnPrivacyRight";
    static constexpr const char* btn_start = "startBtn";
    static constexpr const char* btn_extend = "extendBtn";
    static constexpr const char* btn_google = "googleBtn";
    static constexpr const char* btn_xf = "btnXF";
    // Outcomes are listed among the buttons too, in pairs of success and failure.
    static constexpr const char* btn_create_success = "createSuccess";
    static constexpr const char* btn_create_fail = "createFail";
    static constexpr const char* btn_google_success = "googleSuccess";
    static constexpr const char* btn_google_fail = "googleFail";
    static constexpr const char* btn_open_lead_popwin = "openLeadPopwin";
    static constexpr const char* btn_close_lead_popwin = "closeLeadPopwin";
    static constexpr const char* btn_lead_success = "leadSuccess";
    static constexpr const char* btn_lead_fail = "leadFail";
    static constexpr const char* btn_mail_error = "mailError";
    static constexpr const char* btn_mail_bug = "mailBug";
    static constexpr const char* btn_mail_propose = "mailPropose";
    static constexpr const char* btn_mail_other = "mailOther";
    static constexpr const char* btn_app_repair = "appRepair";
    static constexpr const char* btn_net_check = "netCheck";
    static constexpr const char* btn_close_repair_popwin = "closeRepairPopwin";
    static constexpr const char* btn_login_success = "loginSuccess";
    static constexpr const char* btn_login_fail = "loginFail";
};

}  // namespace dorvo::Tolvane
