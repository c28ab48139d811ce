#include "sdk/SDKProxyManager.h"

#include "core/DorvoDebug.h"
#include "engine/log/Secrets.h"
#include "engine/platform/NativeSide.h"

namespace dorvo::Tolvane {
namespace {

/// What may be logged of a command: everything but the player's credentials and identity.
std::string masked(const std::string& command) {
    if (command.find("\"saveGameInfo\"") != command.npos) return "saveGameInfo";
    return secrets::masked(command);
}

}  // namespace

bool SDKProxyManager::initialized_ = false;
bool SDKProxyManager::available_ = false;

void SDKProxyManager::Initialize() {
    if (!std::exchange(initialized_, true)) available_ = NativeSide::start();
}

void SDKProxyManager::Send(const std::string& command) {
    DorvoDebug::Log("sdk send. strJson : ", masked(command));
    if (available_) NativeSide::send(command);
}
std::string SDKProxyManager::Get(const std::string& key, const std::string& argument) {
    return available_ ? NativeSide::get(key, argument) : "";
}
void SDKProxyManager::Set(const std::string& key, const std::string& value) {
    if (available_) NativeSide::set(key, value);
}

}  // namespace dorvo::Tolvane
