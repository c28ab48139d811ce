/*
 * Loads the pack configuration at the first request and keeps it for all later ones, falling back
 * to an object with the defaults of the header. It also lists the members under the names by which
 * the engine and the scripts know them.
 */
#include "config/PackConfig.h"

#include "engine/assets/Resources.h"
#include "engine/log/Log.h"

namespace dorvo {

constinit Ref<PackConfig> PackConfig::instance;

// The reference is to the static itself, so a holder sees it change if instance is replaced.
// Setting it to null makes the next call load again.
const Ref<PackConfig>& PackConfig::GetInstance() {
    if (!instance) {
        instance = Resources::load<PackConfig>(PACK_CONFIG_NAME);
        if (!instance) {
            log::warning("the build has no PackConfig: it runs with the defaults");
            // Kept like a loaded one, so the warning comes once and callers can use the result
            // without a test. Such a build counts as Whole_Package with luaVersion 36.
            instance = create<PackConfig>();
        }
    }
    return instance;
}

void PackConfig::describe(ClassOf<PackConfig>& it) {
    it.extends<Asset>();
    it.field("is_Simulate_Mobile", &PackConfig::is_Simulate_Mobile);
    it.field("is_Test_Environment", &PackConfig::is_Test_Environment);
    it.field("is_Inner", &PackConfig::is_Inner);
    it.field("Inner_URL", &PackConfig::Inner_URL);
    it.field("is_Read_Config_From_Local", &PackConfig::is_Read_Config_From_Local);
    it.field("soundPKG_url", &PackConfig::soundPKG_url);
    it.field("resPkg_url", &PackConfig::resPkg_url);
    it.field("is_International", &PackConfig::is_International);
    it.field("isTwoExp", &PackConfig::isTwoExp);
    it.field("isSmallExp", &PackConfig::isSmallExp);
    it.field("isSmallMain", &PackConfig::isSmallMain);
    it.field("n_Pack_Mode", &PackConfig::n_Pack_Mode);
    it.field("Read_Lua_From_Exp", &PackConfig::Read_Lua_From_Exp);
    it.field("Read_Lua_From_Obb", &PackConfig::Read_Lua_From_Obb);
    it.field("Product_Name", &PackConfig::Product_Name);
    it.field("luaVersion", &PackConfig::luaVersion);
    it.field("Log_Report_URL", &PackConfig::Log_Report_URL);
    it.field("Report_Host", &PackConfig::Report_Host);
    it.field("Report_Salt", &PackConfig::Report_Salt);
    it.field("Secret_Key", &PackConfig::Secret_Key);
    it.field("Picture_Key", &PackConfig::Picture_Key);
    it.field("Picture_Vector", &PackConfig::Picture_Vector);
    // Registered as a variable because it is static; the fields above belong to each object.
    it.variable("instance", &PackConfig::instance);
}
DORVO_CLASS(PackConfig);

}  // namespace dorvo
