#include "sdk/SDK.h"

#include "engine/log/Log.h"

namespace dorvo {
namespace {

std::string nothing() {
    log::notBuiltYet("SDK");
    return {};
}

}  // namespace

std::string SDK::GetVersion() { return nothing(); }
std::string SDK::GetCrashReportID() { return nothing(); }
std::string SDK::getGameInfo() { return nothing(); }
void SDK::saveGameInfo(const std::string&) { nothing(); }
std::string SDK::GetValueByKeyChain(const std::string&) { return nothing(); }
void SDK::SaveValueByKeyChain(const std::string&, const std::string&) { nothing(); }

void SDK::describe(ClassOf<SDK>& it) { it.extends<Component>(); }

}  // namespace dorvo
