#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace dorvo {

/// Facts of the running build: its region, its version, its channel and language, and where it reports to.
class DorvoVer {
public:
    static inline std::string productCode = "KVRT_tw_tw";  // region and product of this build
    static inline std::int32_t platType = 0;               // desktop login: 2 as Android, 3 as iPhone
    static inline std::int32_t logRec = 0;                 // remote log level
    static inline bool bIsSkipDownloadPatches = false;     // in store review
    static inline bool bIsDelayInitSDK = false;            // in store review
    static inline std::string pfcode = "qrn_appstore";     // channel; the first scene asks the SDK for it
    static inline std::string res_v;                       // region folder in front of resource paths, such as "cn/"
    static inline std::string app_default_language_key = "app_default_language_key";

    /// Where the start is reported to, when the remote configuration names no other place. Empty when nowhere.
    static std::string report_url();
    /// The build's region and product code, such as "KVRT_tw_tw".
    static std::string code_name() { return productCode; }
    static std::string productid() { return "30"; }
    static std::string productName();
    static std::int32_t luaVersion();
    /// An international build.
    static bool isInter();
    /// The pack mode as a number.
    static std::int32_t checkOBB();
    static bool luaFromEXP();
    static bool luaFromOBB();
    static std::string soundPKG_url();
    static std::string resPkg_url();
    static bool isCN() { return res_v == "cn/"; }
    static bool loginSDKfromPC() { return platType == 2 || platType == 3; }
    static std::string getCrashReportId();

    /// Where logs are uploaded to: as the remote configuration says, else as packed.
    static std::string updatelog_url();
    static void setUpdatelog_url(const std::string& url) { updatelogUrl_ = url; }
    /// The running app version: as the configuration record says, else as the SDK does. Empty while neither does.
    static std::string reportVersion();
    static void setReportVersion(const std::string& version) { reportVersion_ = version; }

    /// The player's language; empty in regions that have only one.
    static std::string getLang();
    static void setLang(const std::string& language);
    /// What the SDK and the servers are told.
    static std::string getSDKLanguage();

private:
    static std::string updatelogUrl_;
    static std::string reportVersion_;
    static std::optional<std::string> lan_v;  // once it is determined
};

}  // namespace dorvo
