/*
 * Holds the preference keys in one place, so that code that writes a value and code that reads it
 * use the same text. Each text equals the name of its constant, and changing one cuts off whatever
 * devices have stored under the old key.
 */
#pragma once

namespace dorvo::Tolvane {

/// Where the collectors keep their state among the preferences.
struct Collection {
    // GamCollection writes the last status it accepted without `isMutiReport` here, and reads it
    // back while its own copy is 0.
    static constexpr const char* prefs_gam_report_localid = "prefs_gam_report_localid";
    static constexpr const char* prefs_switch_all_collection = "prefs_switch_all_collection";
    static constexpr const char* prefs_switch_report_startup = "prefs_switch_report_startup";
    static constexpr const char* prefs_switch_report_patch = "prefs_switch_report_patch";
    static constexpr const char* prefs_switch_report_exception = "prefs_switch_report_exception";
    static constexpr const char* prefs_switch_report_gam = "prefs_switch_report_gam";
    static constexpr const char* prefs_switch_report_page = "prefs_switch_report_page";
    static constexpr const char* prefs_switch_report_behaviour_step = "prefs_switch_report_behaviour_step";
    static constexpr const char* prefs_switch_report_behaviour_full = "prefs_switch_report_behaviour_full";
    static constexpr const char* prefs_switch_report_behaviour_exception = "prefs_switch_report_behaviour_exception";
    static constexpr const char* prefs_switch_report_behaviour_customevent =
        "prefs_switch_report_behaviour_customevent";
    static constexpr const char* prefs_switch_isfirstlaunch = "prefs_switch_isfirstlaunch";
};

}  // namespace dorvo::Tolvane
