/*
 * Gives the steps of the start their numbers, as compile-time constants without any state. The
 * code that reaches a step passes its number on to the reports; OnInitSucceed, for one, sends 77.
 * The report servers know a step by its number, so a number must keep its meaning and a new step
 * needs one that isn't taken. The order of the list isn't quite the order of the numbers, so look
 * through all of it before choosing one.
 */
#pragma once
#include <cstdint>

namespace dorvo::Tolvane {

/// The steps of the start, as the report servers know them.
struct StartupContants {
    static constexpr std::int32_t before_show_term = 1;
    static constexpr std::int32_t after_refuse_term = 2;
    static constexpr std::int32_t after_agree_term = 5;
    static constexpr std::int32_t before_load_app_conf = 10;
    static constexpr std::int32_t after_load_app_conf = 20;
    static constexpr std::int32_t start_unzip_lua = 30;
    static constexpr std::int32_t request_client_conf_json = 40;
    static constexpr std::int32_t load_fail_client_conf_json = 50;
    static constexpr std::int32_t load_succ_client_conf_json = 60;
    static constexpr std::int32_t parse_succ_client_conf_json = 70;
    static constexpr std::int32_t sdk_init = 75;
    // The failure has the lower number: a start of the SDK reports 76 or 77 through reportStep.
    static constexpr std::int32_t sdk_init_fail = 76;
    static constexpr std::int32_t sdk_init_succ = 77;
    static constexpr std::int32_t check_app_is_need_update = 80;
    // The steps of this package fill 81 to 86, between the update check at 80 and the dialog at
    // 90.
    static constexpr std::int32_t expPkg_start_load = 81;
    static constexpr std::int32_t expPkg_load_progress = 82;
    static constexpr std::int32_t expPkg_load_error = 83;
    static constexpr std::int32_t expPkg_load_complete = 84;
    static constexpr std::int32_t expPkg_crc_error = 85;
    static constexpr std::int32_t expPkg_crc_suc = 86;
    static constexpr std::int32_t show_fore_update_dialog = 90;
    static constexpr std::int32_t before_request_patches_xml = 100;
    static constexpr std::int32_t load_fail_patches_xml = 110;
    static constexpr std::int32_t load_succ_patches_xml = 120;
    static constexpr std::int32_t parse_succ_patches_xml = 130;
    static constexpr std::int32_t show_hot_update_dialog = 140;
    static constexpr std::int32_t start_download_patches = 150;
    static constexpr std::int32_t download_fail_patches = 160;
    // Two further numbers for a failed download, next to the general 160 and still below the
    // success at 170.
    static constexpr std::int32_t download_fail_patches_1 = 161;
    static constexpr std::int32_t download_fail_patches_2 = 162;
    static constexpr std::int32_t download_succ_patches = 170;
    // Listed after 170, but numbered 155 to 157, between the start of a download at 150 and its
    // failure at 160.
    static constexpr std::int32_t start_res_patches_download_patches = 155;
    static constexpr std::int32_t res_patches_download_fail_patches = 156;
    static constexpr std::int32_t res_patches_download_succ_patches = 157;
    // These take 151 to 153, so 154 is the one number left free between them and the group above.
    static constexpr std::int32_t start_res_download_patches = 151;
    static constexpr std::int32_t res_download_fail_patches = 152;
    static constexpr std::int32_t res_download_succ_patches = 153;
    // Back to rising numbers: 171 to 173 follow the finished download at 170 and come before the
    // parsing at 175.
    static constexpr std::int32_t start_load_lua_code = 171;
    static constexpr std::int32_t load_fail_lua_code = 172;
    static constexpr std::int32_t load_succ_lua_code = 173;
    static constexpr std::int32_t start_parse_patches = 175;
    static constexpr std::int32_t parse_succ_patches = 180;
    static constexpr std::int32_t before_switch_login_ui = 220;
    static constexpr std::int32_t enter_select_server_ui = 260;
    static constexpr std::int32_t request_login_bulletin_conf = 270;
    static constexpr std::int32_t load_fail_login_bulletin_conf = 280;
    static constexpr std::int32_t load_succ_login_bulletin_conf = 290;
    static constexpr std::int32_t parse_login_bulletin_conf = 300;
    static constexpr std::int32_t show_login_bulletin = 310;
    static constexpr std::int32_t call_sdk_login = 320;
    static constexpr std::int32_t sdk_login_succ = 330;
    static constexpr std::int32_t sdk_login_fail = 340;
    static constexpr std::int32_t start_login_web_proxy = 350;
    static constexpr std::int32_t login_web_proxy_fail = 360;
    static constexpr std::int32_t login_web_proxy_succ = 370;
    static constexpr std::int32_t before_switch_create_role_ui = 380;
    static constexpr std::int32_t before_choose_job = 390;
    static constexpr std::int32_t before_input_role_name = 400;
    static constexpr std::int32_t ready_click_enter_game_btn = 410;
    static constexpr std::int32_t create_role_succ = 420;
    static constexpr std::int32_t create_role_fail = 430;
    static constexpr std::int32_t enter_game = 500;
    // Reported in pairs by trackingPermission: 5100 for any successful reply, then 5101 if it was
    // allowed or 5102 if not. They lie far above the other steps, so their size says nothing about
    // their place in the start.
    static constexpr std::int32_t enter_IDFA = 5100;
    static constexpr std::int32_t enter_IDFA1 = 5101;
    static constexpr std::int32_t enter_IDFA2 = 5102;
    // Last in the list, yet its number comes right after enter_game at 500.
    static constexpr std::int32_t android_res_open_ui = 600;
};

}  // namespace dorvo::Tolvane
