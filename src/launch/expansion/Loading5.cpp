/*
 * Fits the shared expansion download to two packages; their order in packages() is the order in
 * which they are looked for, downloaded and parsed.
 */
#include "launch/expansion/Loading5.h"

#include <cmath>

#include "config/DorvoCore.h"
#include "config/PackConfig.h"
#include "update/VersionListVO.h"

namespace dorvo {

void Loading5::init() {
    bIsLoadingExp = true;
    // The flag is cleared as well as reported, so whoever reads it later finds it false.
    if (std::exchange(PackConfig::GetInstance()->Read_Lua_From_Exp, false))
        LogError("wrong PackConfig: with isTwoExp the scripts can't come from the expansion (Read_Lua_From_Exp)");
    start_checkCrc();
}

std::vector<Loading5::Package> Loading5::packages() const {
    const VersionListVO& app = *DorvoCore::packclientVersion.get();
    return {
        {"main.pkg", app.pkgSize_obb_main, app.pkgByteSize_obb_main, app.pkgCrc_obb_main, app.pkgCrcs_obb_main},
        {"patch.pkg", app.pkgSize_obb_patch, app.pkgByteSize_obb_patch, app.pkgCrc_obb_patch, app.pkgCrcs_obb_patch}};
}

double Loading5::totalSize() const {
    const std::vector<Package> both = packages();
    // Adds first and rounds once, to whole MiB: 1.4 and 1.4 give 3, not 2.
    return std::nearbyint(both[0].mib() + both[1].mib());
}

void Loading5::parserAllPath() {
    for (const Package& one : packages()) parse(one.name, false);
}

void Loading5::describe(ClassOf<Loading5>& it) { it.extends<Loading_base>(); }
DORVO_CLASS(Loading5);

}  // namespace dorvo
