#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo::Tolvane {

/// "clientConf.json" for scripts that ask `AppConfigManager2`: a JSON object with these keys, all of them texts. The
/// launch goes by `VersionListVO`.
class ClientConfig : public Object {
public:
    static void describe(ClassOf<ClientConfig>& it);
    /// Keys that aren't there keep their defaults, unknown ones are passed over. Numbers are taken as their texts,
    /// flags as "1" and "0"; a list or an object is passed over with a warning. None, and an error in the log, when the
    /// text is no JSON object.
    static Ref<ClientConfig> FromJson(const std::string& text);

    std::string app_comment_url, app_download_url, app_version, bulletin_date, version_bulletin, cdn_list, res_url,
        res_version, update_range, res_notify_size, res_notify_mode, domain_dyn_conf, age_version, domain_gam,
        domain_proxy, backup_domain_list, domain_login_record, report_start, report_patch, report_exception,
        report_page_event, sh_version_list, review_open_state, review_cdn_list, review_domain_proxy, mainland_status,
        serverlist_group, server_list_sid, server_list_version, open_sid_poll, auto_select_server, url_kefu,
        website_url, sdk_type, open_https, enable_pay, voice_state, twitter_callback_url, fb_permissions, rw_permission,
        func_open, pre_status, customer_email;
    std::string open_third_login = "0";
    std::string content;  // the whole text
};

}  // namespace dorvo::Tolvane
