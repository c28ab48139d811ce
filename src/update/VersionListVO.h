#pragma once
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

class Dictionary;

/// One copy of the client configuration. `DorvoCore` holds three: the "AppConfig.xml" inside the app, the one in the
/// cache, which says how far this phone is updated, and the server's "clientConf.json". A record is read once, by
/// `parser` or by `parserJson`.
class VersionListVO : public Object {
public:
    using Texts = std::optional<std::vector<std::string>>;
    using Checksums = std::optional<std::vector<std::uint32_t>>;
    static void describe(ClassOf<VersionListVO>& it);
    explicit VersionListVO(bool packaged = false) : isInPack(packaged) {}

    /// Reads "AppConfig.xml". False, with a warning, when it is none; what was read until then stays.
    bool parser(const std::string& text);
    /// The text that was read, with the attributes that an update changes. Empty, with a warning, when it lacks one.
    std::string getXML() const;

    // Each notes one step of the update, writes the cached "AppConfig.xml", and answers whether that has worked.
    /// Package `n` is in place. Unless forced, 0 or less stands for the highest of the patch list.
    bool writeToCacheAfterUpdate(std::int32_t n, bool force);
    bool writeToCacheAfterUpdate2();  // the patch list is the server's
    bool writeToCacheAfterUpdate3();  // the server list is
    bool writeToCacheAfterUpdate4();  // the expansion package has passed its check
    bool writeSoundPkgVersion();
    bool writeDownResPkgVersion();

    /// This app is older than the one that the server names; with `sam` also when it is the same.
    bool check_app_version(const Ref<VersionListVO>& v, bool sam) const {
        return checkVer(APPVERSION, v->app_version, sam);
    }
    static bool checkVer(const std::string& cl, const std::string& sl, bool sam);
    /// "a.b.c" weighs a * 100 + b * 10 + c, so 1.10.0 and 2.0.0 weigh the same. Fails for any other text.
    static std::int32_t getVersionNumber(const std::string& v);

    /// Reads "clientConf.json", sets the feature switches and the addresses of this start, and tells the app. False,
    /// and nothing is set, without `app_version`. Fails with a `FormatError` for what is no JSON object, and for a
    /// number that is none: `toolbar_type` must be there.
    bool parserJson(const std::string& text);
    /// Fails for a text that `parserJson` wouldn't take, and sets nothing.
    static void checkJson(const std::string& text);
    /// Whether `func_open` names a feature.
    bool isOpen(std::int32_t feature) const;
    /// This app version is in store review.
    bool IsApppInReview(const std::string& version) const;
    /// The address of a download line; empty when there is no such line or it has no address.
    std::string getCDN(std::int32_t n) const;
    std::vector<std::string> getAllCDN() const;
    /// Tells the collectors what is to be reported.
    void UpdateReportSwitch() const;

    bool isInPack;
    std::string cachexml;    // the text that was read
    std::string RESVERSION;  // free for the scripts
    std::string img_upload_url = "https://pictures.dorvo.example/upload/";
    std::string img_download_url = "https://pictures.dorvo.example/download/";

    // Of "AppConfig.xml". PRODUCTCODE, PC (the channel) and SSF are part of remote paths and of the settings' prefix.
    std::string PC, OPR, SSF, INNER, PRODUCTCODE, PRODUCTID, PLUGIN, APPVERSION;
    std::string CLIENTCONF;
    Texts clientConf_a;      // the mirrors that it names
    std::int32_t res_v = 0;  // the highest package that is in place
    std::string sound_version, luaCrc;
    std::int32_t myv = 0, downRes_version = 0;
    std::int32_t exp_crc_checked = 0;
    bool forceLog = false;
    // The expansion package, and the two of a split one: checksum, those of its segments, size in KiB and in bytes.
    std::string pkgCrc, pkgCrc_obb_main, pkgCrc_obb_patch;
    Checksums pkgCrcs, pkgCrcs_obb_main, pkgCrcs_obb_patch;
    std::string pkgSize, pkgSize_obb_main, pkgSize_obb_patch;
    std::int64_t pkgByteSize = 0, pkgByteSize_obb_main = 0, pkgByteSize_obb_patch = 0;

    // Of both: a list is fetched again when the server's tag isn't the cached one.
    std::string res_version, server_list_version;

    // Of "clientConf.json", whose keys "docs/clientConf.md" explains: the app and its updates.
    std::string app_version, app_download_url, app_comment_url;
    std::string update_type;             // "1": an older app must be updated
    std::string res_url, cache_res_url;  // the folder of the patches: as it is asked for, and as the server wrote it
    Texts cdns;                          // the download lines, each "label$address"
    std::string setCDN_url;              // the line that the player or a failure chose
    std::string open_https = "0";
    std::string soundPKG_url, soundPKG_v, downResPKG_url;
    std::int32_t downResPKG_v = 0;
    std::string func_open;
    bool new_lua_loader = true;  // scripts are compiled on workers
    // The store's review.
    std::string sh_version_list, review_status, review_open_state, pre_status;
    Texts sh_version_list_a;
    // Servers.
    std::string serverlist_group, gam_server_list, server_list_sid, server_list_sid_3, server_list_sid_5;
    std::string domain_proxy, domain_dyn_conf, domain_gam, crash_domain;
    std::string domain_login_record, domain_login_record_3, domain_login_record_5;
    std::string voice_upload_url, log_upload_url, shareVideoUrl, zaf_url, zaf_mk, zaf_appid;
    // Reports: "1" switches one on.
    std::string report_start, report_patch, report_fullcollect, report_exception, report_page_event;
    bool report_device_caps = false;
    std::int32_t logRec = 0;
    // For the SDK and the scripts.
    std::string app_use_rgx = "0", applyidfa_status = "0", age_version = "0";
    std::string gvoice_state, voice_state, tickling_state, share_state, enable_pay, area_tip_type;
    std::string bulletin_date, version_bulletin, twitter_callback_url, fb_permissions, customer_email;
    std::string open_third_login, rw_permission, close_permissondialog_again;
    std::int32_t toolbar_type = 0;

private:
    void readAttributes();
    bool writeToCache() const;
    Ref<Dictionary> readTexts(const std::string& text);
    void readNumbers(const Dictionary& keys);
    void readSources(const Dictionary& keys);
    void setResUrl(const std::string& url);
    bool usesHttps() const;
    void setServiceAddresses() const;
    void logSummary() const;

    mutable std::optional<std::set<std::int32_t>> open_sa;  // `func_open`, from the first question on
};

}  // namespace dorvo
