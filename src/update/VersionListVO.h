#pragma once
#include <cstdint>
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

/// One copy of the client configuration: the attributes of "AppConfig.xml" and the keys of the remote "clientConf.json".
class VersionListVO : public Object {
public:
    static void describe(ClassOf<VersionListVO>& it);
    explicit VersionListVO(bool packaged = false) : isInPack(packaged) {}

    /// A feature switch of the remote configuration is on.
    bool isOpen(std::int32_t feature) const;
    /// This app version is in store review.
    bool IsApppInReview(const std::string& version) const;

    bool isInPack;
    std::string PC, OPR, SSF, INNER, PRODUCTCODE, PRODUCTID, PLUGIN, APPVERSION;
    std::int32_t res_v = 0;
    std::int32_t logRec = 0;
    bool forceLog = false;
    bool new_lua_loader = true;
    std::string setCDN_url;
    std::string cache_res_url;
    std::string open_https = "0";
    std::string crash_domain;
    std::string domain_gam;
    std::string sh_version_list;
    std::string review_open_state;
    std::string log_upload_url;
    std::int32_t toolbar_type = 0;
};

}  // namespace dorvo
