#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "sdk/account/AccountRecords.h"

namespace dorvo::Tolvane {

/// How a test build signs in. `PC` asks no server: every step succeeds at once.
enum class PCUseSDKType { PC, Android, IOS };

/// The account service of test builds, which have no native SDK. Its start asks where the account server is and has
/// that name the device; a login goes to the account server and then to the game's login server, and ends in
/// "OnLoginSuccessEvent". A failure goes to `SDKProxyManager2` only.
///
/// Unless the host has set it up, it takes its settings at the first use from "SimpleSDK.json" in the writable folder,
/// so that no key ships with the app:
///
///     { "DomainList": ["conf.example"], "SDKChannelCode": "x", "MD5Key": "x", "QJMD5Key": "x", "QJDomain": "x",
///       "ChannelParam": { "channelCode": "x", "appID": "x", "appKey": "x", "platformFlag": "x", "ADCode": "x" } }
class SimpleSDKObject : public Component {
public:
    static void describe(ClassOf<SimpleSDKObject>& it);
    void onCreated() override;
    void onDestroyed() override;

    static void Initialize();
    static void DeInitialize();

    static void StartInit(PCUseSDKType useType);
    // With the stored passport and password.
    static void StartLogin(PCUseSDKType useType);
    static void StartRegister(PCUseSDKType useType);
    // These have no server behind them, and succeed.
    static void StartCheckUpdate();
    static void DoLogout();
    static void CheckRequisitePermissions();
    /// Plays a download, a twentieth a frame.
    static void CheckOBB();

    // The requests behind those. The configuration leads to the device's introduction, a login to the second stage.
    void DoStartInitSDK() { start(askForConfig(this)); }
    void OnGetSDKConfig() { start(introduceDevice()); }
    void SDKLogin() { start(askAccountServer(this, false)); }
    void SDKRegister() { start(askAccountServer(this, true)); }
    void OnLoginSuccess(const SDKLoginObject& account) { start(askLoginServer(account)); }

    // What outlasts a restart. The password lies in the protected store.
    static std::string UUID() { return GetPrefs("UUID"); }
    static void setUUID(const std::string& uuid) { SetPrefs("UUID", uuid); }
    static std::string Passport() { return GetPrefs("Passport"); }
    static void setPassport(const std::string& passport) { SetPrefs("Passport", passport); }
    static std::string Password();
    static void setPassword(const std::string& password);

    /// The areas that the account server has named, as JSON; empty before it has.
    static std::string AreaData();

    static std::optional<std::string> GetCurDomain();
    static std::optional<std::string> GetNextDomain();
    static bool IsUseHttps() { return true; }
    static std::string FixProtocol(std::string url);
    static std::string CalcSign(const std::string& text);
    // Between milliseconds since 1970 and the clock's ticks in UTC.
    static std::int64_t GetCurUnixTime();
    static std::int64_t GetTodayUnixTime();
    static std::int64_t ToUnixTime(std::int64_t utcTicks);
    static std::int64_t FromUnixTime(std::int64_t milliseconds);

    // The settings.
    static inline std::vector<std::string> DomainList;  // configuration servers, asked in turn
    static inline std::string SDKChannelCode;
    static inline SDKParam ChannelParam;
    static const std::string& PlatformFlag() { return ChannelParam.platformFlag; }
    static inline std::string MD5Key, QJMD5Key;  // sign for the account server and for the login server
    static inline std::string QJDomain;          // the login server
    static inline std::string ServerID;

private:
    static std::string GetPrefs(const std::string& key);
    static void SetPrefs(const std::string& key, const std::string& value);
    static void readSettings();
    static SimpleSDKObject& service();
    static Routine askForConfig(Ref<SimpleSDKObject> self);
    static Routine introduceDevice();
    static Routine askAccountServer(Ref<SimpleSDKObject> self, bool isNewAccount);
    static Routine askLoginServer(SDKLoginObject account);
    static std::string loginUrl(bool isNewAccount);
    static std::string accountUrl(const std::string& page);

    static Ref<SimpleSDKObject> m_Instance;
    static inline std::size_t domainIndex_ = 0;
    static inline std::optional<SDKConfig> config_;
    static inline std::optional<Tolvane::AreaData> areaData_;
};

}  // namespace dorvo::Tolvane
