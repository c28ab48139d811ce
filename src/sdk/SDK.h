#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace dorvo {

/// The game's side of the publisher's native SDK: device facts, and what the device keeps for the game. A fact that
/// never changes is asked for until the device has answered, and then kept.
class SDK : public Component {
public:
    static void describe(ClassOf<SDK>& it);
    void onCreated() override;

    /// The app's version as the device knows it, three numbers with dots; empty while it doesn't say.
    std::string GetVersion() { return fact("VersionName"); }
    std::string GetChannelCode() { return fact("ChannelCode"); }
    std::string GetMac() { return fact("DeviceID"); }
    std::string GetImei() { return fact("DeviceID"); }
    std::string GetArParams() { return fact("ArParams"); }
    std::string GetCrashReportID();
    std::int32_t GetPower();
    /// In the unit of the device. With `kept` the last figure will do.
    double freeDiskSpace(bool kept);
    static std::string getCachePath();
    std::string GetSdcardPath();

    /// What the device keeps about the player between installs.
    std::string getGameInfo();
    void saveGameInfo(const std::string& info);
    // This build uses no key chain.
    std::string GetValueByKeyChain(const std::string& key) { return ""; }
    void SaveValueByKeyChain(const std::string& key, const std::string& value) {}

    /// Tells the phone that a folder was refused, so that it can tell the player.
    void proxyErrorStorage();
    /// Starts the publisher's SDK with what the remote configuration says, until that has succeeded once.
    void ProxyInit(const std::string& inReview, const std::string& useHttps, const std::string& useReviewUrl,
                   const std::string& sdkType);
    void openUrl(const std::string& path, const std::string& width, const std::string& height, const std::string& color,
                 const std::string& color2, bool auth) {}  // this build has no web view

    // The phone says that the app goes into the background and comes back.
    void SetPause();
    void SetResume();

    static Ref<SDK> instance;  // every call to the native SDK goes through it; none until the first scene has made it

private:
    std::string fact(const char* key);
    std::vector<std::pair<std::string, std::string>> facts_;
    double diskFreeNum_ = 0;
};

}  // namespace dorvo
