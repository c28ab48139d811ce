#include "update/VersionListVO.h"

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

bool VersionListVO::isOpen(std::int32_t) const {
    log::notBuiltYet("VersionListVO");
    return false;
}

bool VersionListVO::IsApppInReview(const std::string&) const {
    log::notBuiltYet("VersionListVO");
    return false;
}

void VersionListVO::describe(ClassOf<VersionListVO>& it) {
    it.extends<Object>();
    it.property("isInPack", &VersionListVO::isInPack);
    it.property("PC", &VersionListVO::PC);
    it.property("OPR", &VersionListVO::OPR);
    it.property("SSF", &VersionListVO::SSF);
    it.property("INNER", &VersionListVO::INNER);
    it.property("PRODUCTCODE", &VersionListVO::PRODUCTCODE);
    it.property("PRODUCTID", &VersionListVO::PRODUCTID);
    it.property("PLUGIN", &VersionListVO::PLUGIN);
    it.property("APPVERSION", &VersionListVO::APPVERSION);
    it.property("res_v", &VersionListVO::res_v);
    it.property("logRec", &VersionListVO::logRec);
    it.property("forceLog", &VersionListVO::forceLog);
    it.property("new_lua_loader", &VersionListVO::new_lua_loader);
    it.property("setCDN_url", &VersionListVO::setCDN_url);
    it.property("cache_res_url", &VersionListVO::cache_res_url);
    it.property("open_https", &VersionListVO::open_https);
    it.property("crash_domain", &VersionListVO::crash_domain);
    it.property("domain_gam", &VersionListVO::domain_gam);
    it.property("sh_version_list", &VersionListVO::sh_version_list);
    it.property("review_open_state", &VersionListVO::review_open_state);
    it.property("log_upload_url", &VersionListVO::log_upload_url);
    it.property("toolbar_type", &VersionListVO::toolbar_type);
}
DORVO_CLASS(VersionListVO);

}  // namespace dorvo
