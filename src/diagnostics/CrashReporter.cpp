#include "diagnostics/CrashReporter.h"

#include "base/ToolUtils.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "engine/platform/CrashService.h"
#include "sdk/SDK.h"

namespace dorvo {

void CrashReporter::start() {
    if (!isWanted || ToolUtils::isEditor() || std::exchange(isStarted_, true)) return;
    std::string id = DorvoVer::getCrashReportId();
    DorvoDebug::Log(id);
    CrashService::start(id);
    nameUser("");
    CrashService::catchExceptions();
    CrashService::writeLine("crash reporter started");
    DorvoDebug::Log("crash reporter started");
}

void CrashReporter::nameUser(const std::string& prefix) {
    if (SDK::instance) CrashService::setUserId(prefix + SDK::instance->GetMac());
}

}  // namespace dorvo
