#include "config/ClientConfig.h"

#include "config/RemoteTexts.h"
#include "core/DorvoDebug.h"
#include "engine/data/Json.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"

namespace dorvo::Tolvane {

Ref<ClientConfig> ClientConfig::FromJson(const std::string& text) {
    try {
        Ref<ClientConfig> config = create<ClientConfig>();
        Value fields = json::parse(text);
        if (Ref<Dictionary> named = fields.as<Dictionary>())
            for (const Property* property : classOf<ClientConfig>().allProperties())
                makeRemoteText(*named, property->name);
        json::fill(*config, fields);
        config->content = text;
        return config;
    } catch (const FormatError& error) {
        DorvoDebug::LogException(error);
        DorvoDebug::LogError("[AppConfigManager] ClientConfig FromJson:" + secrets::lengthOf(text));
        return nullptr;
    }
}

void ClientConfig::describe(ClassOf<ClientConfig>& it) {
    it.extends<Object>();
    it.constructor();
    it.property("app_comment_url", &ClientConfig::app_comment_url);
    it.property("app_download_url", &ClientConfig::app_download_url);
    it.property("app_version", &ClientConfig::app_version);
    it.property("bulletin_date", &ClientConfig::bulletin_date);
    it.property("version_bulletin", &ClientConfig::version_bulletin);
    it.property("cdn_list", &ClientConfig::cdn_list);
    it.property("res_url", &ClientConfig::res_url);
    it.property("res_version", &ClientConfig::res_version);
    it.property("update_range", &ClientConfig::update_range);
    it.property("res_notify_size", &ClientConfig::res_notify_size);
    it.property("res_notify_mode", &ClientConfig::res_notify_mode);
    it.property("domain_dyn_conf", &ClientConfig::domain_dyn_conf);
    it.property("age_version", &ClientConfig::age_version);
    it.property("domain_gam", &ClientConfig::domain_gam);
    it.property("domain_proxy", &ClientConfig::domain_proxy);
    it.property("backup_domain_list", &ClientConfig::backup_domain_list);
    it.property("domain_login_record", &ClientConfig::domain_login_record);
    it.property("report_start", &ClientConfig::report_start);
    it.property("report_patch", &ClientConfig::report_patch);
    it.property("report_exception", &ClientConfig::report_exception);
    it.property("report_page_event", &ClientConfig::report_page_event);
    it.property("sh_version_list", &ClientConfig::sh_version_list);
    it.property("review_open_state", &ClientConfig::review_open_state);
    it.property("review_cdn_list", &ClientConfig::review_cdn_list);
    it.property("review_domain_proxy", &ClientConfig::review_domain_proxy);
    it.property("mainland_status", &ClientConfig::mainland_status);
    it.property("serverlist_group", &ClientConfig::serverlist_group);
    it.property("server_list_sid", &ClientConfig::server_list_sid);
    it.property("server_list_version", &ClientConfig::server_list_version);
    it.property("open_sid_poll", &ClientConfig::open_sid_poll);
    it.property("auto_select_server", &ClientConfig::auto_select_server);
    it.property("url_kefu", &ClientConfig::url_kefu);
    it.property("website_url", &ClientConfig::website_url);
    it.property("sdk_type", &ClientConfig::sdk_type);
    it.property("open_https", &ClientConfig::open_https);
    it.property("enable_pay", &ClientConfig::enable_pay);
    it.property("voice_state", &ClientConfig::voice_state);
    it.property("twitter_callback_url", &ClientConfig::twitter_callback_url);
    it.property("fb_permissions", &ClientConfig::fb_permissions);
    it.property("rw_permission", &ClientConfig::rw_permission);
    it.property("func_open", &ClientConfig::func_open);
    it.property("pre_status", &ClientConfig::pre_status);
    it.property("customer_email", &ClientConfig::customer_email);
    it.property("open_third_login", &ClientConfig::open_third_login);
    it.property("content", &ClientConfig::content);
}

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::ClientConfig);
}
