/*
 * Fits the shared expansion download to a single package, whose sizes and checksums come from the
 * packed version.
 */
#include "launch/expansion/Loading4.h"

#include <cmath>

#include "config/DorvoCore.h"
#include "update/VersionListVO.h"

namespace dorvo {

void Loading4::init() {
    bIsLoadingExp = true;
    start_checkCrc();
}

std::vector<Loading4::Package> Loading4::packages() const {
    const Ref<VersionListVO>& app = DorvoCore::packclientVersion;
    return {{"exp.pkg", app->pkgSize, app->pkgByteSize, app->pkgCrc, app->pkgCrcs}};
}

// Keeps two decimals: 1234 KiB are 1.205 MiB and become 1.21.
double Loading4::totalSize() const { return std::nearbyint(packages()[0].mib() * 100) / 100; }

void Loading4::parserAllPath() { parse("exp.pkg", true); }

void Loading4::describe(ClassOf<Loading4>& it) { it.extends<Loading_base>(); }
DORVO_CLASS(Loading4);

}  // namespace dorvo
