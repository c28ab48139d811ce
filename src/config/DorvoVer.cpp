/*
 * Answers questions about the build from the pack configuration, the SDK and the stored
 * preferences. Plain facts are read from PackConfig at every call, while the log address, the app
 * version and the language are remembered in statics once found. The setters write the same
 * statics, so a value set earlier wins over the fallback.
 */
#include "config/DorvoVer.h"

#include "config/PackConfig.h"
#include "core/DorvoDebug.h"
#include "engine/files/Preferences.h"
#include "sdk/SDK.h"

namespace dorvo {

std::string DorvoVer::updatelogUrl_;
std::string DorvoVer::reportVersion_;
std::optional<std::string> DorvoVer::lan_v;

// The host is joined as it is, so it carries the scheme and no slash at its end.
std::string DorvoVer::report_url() {
    const std::string& host = PackConfig::GetInstance()->Report_Host;
    return host.empty() ? "" : host + "/collect/game/mobileConfigV2.do";
}

std::string DorvoVer::productName() { return PackConfig::GetInstance()->Product_Name; }
std::int32_t DorvoVer::luaVersion() { return PackConfig::GetInstance()->luaVersion; }
bool DorvoVer::isInter() { return PackConfig::GetInstance()->is_International; }
// Follows the order of PackModeType: Whole_Package gives 0, Android_OBB 2.
std::int32_t DorvoVer::checkOBB() { return static_cast<std::int32_t>(PackConfig::GetInstance()->n_Pack_Mode); }
bool DorvoVer::luaFromEXP() { return PackConfig::GetInstance()->Read_Lua_From_Exp; }
bool DorvoVer::luaFromOBB() { return PackConfig::GetInstance()->Read_Lua_From_Obb; }
std::string DorvoVer::soundPKG_url() { return PackConfig::GetInstance()->soundPKG_url; }
std::string DorvoVer::resPkg_url() { return PackConfig::GetInstance()->resPkg_url; }
std::string DorvoVer::getCrashReportId() { return SDK::instance ? SDK::instance->GetCrashReportID() : ""; }

// Setting an empty address brings the packed one back at the next call.
std::string DorvoVer::updatelog_url() {
    if (updatelogUrl_.empty()) updatelogUrl_ = PackConfig::GetInstance()->Log_Report_URL;
    return updatelogUrl_;
}

// An unset lan_v means undecided, an empty one means decided that there is none. The region is
// therefore looked at once, and a later change of productCode goes unnoticed.
std::string DorvoVer::getLang() {
    if (lan_v) return *lan_v;
    lan_v = "";
    if (code_name() != "KVRT_us_cn") return *lan_v;
    lan_v = Preferences::getText(app_default_language_key);
    // With nothing stored, "en" is both remembered and saved, so the next start reads it back.
    if (lan_v->empty()) setLang("en");
    return *lan_v;
}

void DorvoVer::setLang(const std::string& language) {
    DorvoDebug::Log("---setLang--", language);
    lan_v = language;
    Preferences::setText(app_default_language_key, language);
}

// A code outside the table gives an empty text; "KVRT_ja_jp" gives "jp".
std::string DorvoVer::getSDKLanguage() {
    static constexpr std::pair<const char*, const char*> languages[] = {{"KVRT_cn_cn", "cn"}, {"KVRT_kr_kr", "kr"},
                                                                        {"KVRT_tw_tw", "tw"}, {"KVRT_ja_jp", "jp"},
                                                                        {"KVRT_vn_vn", "vn"}, {"KVRT_th_th", "th"}};
    if (code_name() == "KVRT_us_cn") return getLang();
    for (auto& [region, language] : languages)
        if (code_name() == region) return language;
    return {};
}

// Without an SDK nothing is remembered, so a later call can still succeed.
std::string DorvoVer::reportVersion() {
    if (reportVersion_.empty() && SDK::instance) reportVersion_ = SDK::instance->GetVersion();
    return reportVersion_;
}

}  // namespace dorvo
