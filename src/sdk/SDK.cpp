#include "sdk/SDK.h"

#include <cstdlib>

#include "app/DorvoGame.h"
#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/platform/NativeSide.h"
#include "engine/scene/SceneObject.h"
#include "sdk/SDKEventManager.h"
#include "sdk/SDKProxyManager.h"

namespace dorvo {

constinit Ref<SDK> SDK::instance;

void SDK::onCreated() {
    if (instance) return DorvoDebug::LogError("instance not is null");
    instance = Ref<SDK>(this);
    sceneObject().keepAcrossScenes();
}

std::string SDK::fact(const char* key) {
    for (auto& [name, value] : facts_)
        if (name == key) return value;
    std::string value = Tolvane::SDKProxyManager::Get(key);
    if (!value.empty()) facts_.emplace_back(key, value);
    return value;
}

std::string SDK::GetCrashReportID() { return Tolvane::SDKProxyManager::Get("CrashReportId"); }
std::int32_t SDK::GetPower() { return std::atoi(Tolvane::SDKProxyManager::Get("BatteryLevel").c_str()); }

double SDK::freeDiskSpace(bool kept) {
    if (kept && diskFreeNum_ > 0) return diskFreeNum_;
    std::string answer = Tolvane::SDKProxyManager::Get("SDAvailableSize");
    DorvoDebug::Log("SDAvailableSize", answer);
    char* end = nullptr;
    double size = std::strtod(answer.c_str(), &end);
    if (end != answer.c_str() && !*end) diskFreeNum_ = size;
    return diskFreeNum_;
}

std::string SDK::getCachePath() { return NativeSide::callActivity("GetpersistentDataPath").toText(); }
std::string SDK::GetSdcardPath() {
    return DorvoCore::isTest2() ? Folders::persistentData() : NativeSide::callActivity("GetSdcardPath").toText();
}

std::string SDK::getGameInfo() { return Tolvane::SDKProxyManager::Get("GameInfo"); }
void SDK::saveGameInfo(const std::string& info) { Tolvane::SDKEventManager::Send("saveGameInfo", {{"info", info}}); }

void SDK::proxyErrorStorage() { Tolvane::SDKEventManager::Send("doErrorStorage"); }

void SDK::ProxyInit(const std::string& inReview, const std::string& useHttps, const std::string& useReviewUrl,
                    const std::string& sdkType) {
    DorvoDebug::Log("ProxyInit", inReview, useHttps, useReviewUrl, sdkType);
    log::notBuiltYet("SDK::ProxyInit");
}

void SDK::SetPause() {
    if (DorvoCore::game) DorvoCore::game->pauseTime();
}
void SDK::SetResume() {
    if (DorvoCore::game) DorvoCore::game->resumeTime();
}

void SDK::describe(ClassOf<SDK>& it) {
    it.extends<Component>();
    it.variable("instance", &SDK::instance);
    it.operation("SetPause", &SDK::SetPause);
    it.operation("SetResume", &SDK::SetResume);
}
DORVO_CLASS(SDK);

}  // namespace dorvo
