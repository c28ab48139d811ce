#pragma once
#include <string>

#include "config/ClientConfig.h"
#include "engine/scene/Component.h"

namespace dorvo::Tolvane {

/// Whoever shows how the remote configuration comes in.
class IClientConfigListener {
public:
    virtual ~IClientConfigListener() = default;
    virtual void OnLoadRemoteAppCfgFailed(const std::string& error) = 0;
    virtual void OnLoadRemoteAppCfgSuccess() = 0;
    virtual void OnShowBulletin(const std::string& url) = 0;
    virtual void OnShowBulletinEnd() = 0;
};

/// On which networks the player is asked before a download.
enum class ResNotifyMode : std::int32_t { Never, CarrierDataNetworkOnly, LocalAreaNetworkOnly, AnyNetworkType };

/// What the remote client configuration says, and where its files lie.
class AppConfigManager2 : public Component {
public:
    static void describe(ClassOf<AppConfigManager2>& it);
    static void Initialize() {}
    /// Destroys the scene object that hosts the manager.
    static void Deinitialize();

    static std::string PatchesHomePath();
    static std::string ServerlistZipPath() { return GameCacheHomePath + "server_list.pkg"; }
    static std::string ClientConfigZipPath() { return GameCacheHomePath + "clientConf.pkg"; }

    // Of the current configuration.
    static ResNotifyMode GetResNotifyMode();
    static std::int32_t GetResNotifySize();  // in bytes; -1: none is set
    static bool GetIsAllowReportStart();
    static bool GetIsAllowReportPatch();
    static bool GetIsAllowReportException();
    static bool GetIsAllowReportPageEvent();
    /// This very app version is in store review.
    static bool GetIsInReviewState();
    static bool GetIsUseReviewUrl();
    static bool GetIsMainLand();

    // Of this start.
    static const std::string& GetCurrentVersion() { return m_sCurVersion; }
    static bool IsFirstActivationDay() { return m_bIsActivationDay; }
    static bool IsServerListUpdateSuccess() { return m_bServerListUpdateSuccess; }
    static bool IsUseHttps() { return m_bUseHttps; }

    /// The address with the scheme that this start uses.
    static std::string FixProtocol(const std::string& url);
    /// 1 when the first is higher, -1 when it is lower; 0 for equal ones, and unless both have three parts.
    static std::int32_t CheckVersion(const std::string& version1, const std::string& version2);

    // The host's components do these.
    static void LoadRemoteClientConfig();
    static void ShowBulletin();

    static Ref<IClientConfigListener> m_ClientListener;
    static Ref<ClientConfig> m_clientCfg;
    static Ref<SceneObject> m_SceneObject;
    static inline std::int32_t m_DomainIndex = -1;
    static inline bool m_bUseSDK = false, m_bUseHttps = false, m_bServerListUpdateSuccess = false;
    static inline bool m_bFirstActivation = false, m_bIsActivationDay = false;
    static std::string m_sChannelCode, m_sCurVersion;
    static std::string GameCacheHomePath;
};

}  // namespace dorvo::Tolvane
