/*
 * Measures one stretch of time at once: start notes the moment in sw, and stop logs the
 * milliseconds since then. The editor pair only logs the time of day.
 */
#include "core/WatchFun.h"

#include <chrono>
#include <optional>

#include "base/ToolUtils.h"
#include "core/DorvoDebug.h"
#include "core/DorvoTimeUtils.h"
#include "engine/log/Log.h"

namespace dorvo {
namespace {

std::optional<std::chrono::steady_clock::time_point> sw;
bool isWanted() { return ToolUtils::isPC() || !ToolUtils::isRelease2(); }

}  // namespace

void WatchFun::start() {
    // A second start before stop replaces the first moment.
    if (isWanted()) sw = std::chrono::steady_clock::now();
}

void WatchFun::stop(const std::string& label) {
    if (!isWanted() || !sw) return;
    // Emptying sw makes a further stop without a start log nothing. The steady clock isn't moved
    // by changes of the system time.
    auto passed = std::chrono::steady_clock::now() - *std::exchange(sw, std::nullopt);
    DorvoDebug::forceLog("WatchFun", label, std::chrono::duration_cast<std::chrono::milliseconds>(passed).count());
}

void WatchFun::startEditor() {
    if (ToolUtils::isEditor()) log::information("WatchFun - start - " + DorvoTimeUtils::getNowFormat("/"));
}
void WatchFun::stopEditor(const std::string& label) {
    if (ToolUtils::isEditor()) log::information("WatchFun - " + label + " - " + DorvoTimeUtils::getNowFormat("/"));
}

}  // namespace dorvo
