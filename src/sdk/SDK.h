#pragma once
#include <optional>
#include <string>
#include <vector>

#include "ui/DorvoComponent.h"

namespace dorvo {

/// Who this device is.
class ISDK {
public:
    virtual ~ISDK() = default;
    virtual std::string GetMac() = 0;
    virtual std::string GetImei() = 0;
    virtual std::string GetModel() = 0;
    virtual std::int32_t GetPower() = 0;
};

/// The game's side of the publisher's native SDK: device facts, login, payment, sharing, pictures and recordings. No
/// operation waits for a reply. Replies come to `proxyToGame` and end as app events or calls of the scripts;
/// `SDKReplies.cpp` has all about them.
///
/// An operation that is only a command stands in `Tolvane::SDKEventManager`; scripts find it here.
class SDK : public DorvoComponent, public ISDK {
public:
    using Text = const std::optional<std::string>&;
    static void describe(ClassOf<SDK>& it);
    void onCreated() override;
    void onEnabled() override;
    void onAppPause(bool paused) override;

    /// Starts the publisher's SDK with what the remote configuration says, until that has succeeded once.
    void ProxyInit(Text inReview, Text useHttps, Text useReviewUrl, Text sdkType);

    // Facts that never change are asked for until the device has answered, and then kept.
    /// The app's version as the device knows it, three numbers with dots; empty while it doesn't say.
    std::string GetVersion();
    std::string GetChannelCode();
    std::string GetChannelVersion();
    std::string GetMac() override;
    std::string GetImei() override;
    /// The model, "|", the system and its version.
    std::string GetModel() override;
    std::string GetOS() { return "Android"; }
    std::string GetArParams();
    std::string GetAdCode();
    /// False but on Android.
    bool isEmulator();

    // These are asked every time.
    std::string GetCrashReportID();
    /// In percent; 0 when the device doesn't say.
    std::int32_t GetPower() override;
    /// In the unit of the device. With `kept` the last figure will do.
    double freeDiskSpace(bool kept);
    std::string SDK_Get(const std::string& key);

    /// What the device keeps about the player between installs.
    std::string getGameInfo();
    void saveGameInfo(Text info);
    // This build uses no key chain and has no web view.
    std::string GetValueByKeyChain(Text key) { return ""; }
    void SaveValueByKeyChain(Text key, Text value) {}
    void DelValueByKeyChain(Text key) {}
    void openUrl(Text path, Text width, Text height, Text color, Text color2, bool auth) {}

    // The app's host activity. An editor has none: nothing happens, and the answers are empty.
    /// Finds it.
    static void init();
    /// Has the replies sent to this component's object.
    void ProxySetCallbackSceneObject();
    /// Empty in an editor, as with `--scripts`; `DorvoLuaUtil.getCachePath()` answers everywhere.
    static std::string getCachePath();
    std::string GetSdcardPath();
    void OnSdkExit();
    // An editor keeps these among the preferences.
    void setLocalStorage(const std::string& key, const std::string& value);
    std::string getLocalStorage(const std::string& key);

    /// Tells the phone that a folder was refused, so that it can tell the player.
    void proxyErrorStorage();
    void ProxyPay(Text gameOrderNo, float cash, Text productId, std::int32_t count, Text callBackInfo, Text callBackUrl,
                  Text shopImageName, Text roleId, Text roleName, Text roleLevel, Text serverId, Text serverName);

    // The role: each sets its facts, and then says what has happened.
    void ProxyGameLogin(Text name, Text id, std::int32_t level, Text serverId, Text serverName, std::int32_t balance,
                        std::int32_t vip, Text unionName, Text createTime, Text upLvTime, Text unionId, Text jobId);
    void ProxyUpLv(Text name, Text id, std::int32_t level, Text serverId, Text serverName, std::int32_t balance,
                   std::int32_t vip, Text unionName, Text createTime, Text upLvTime, Text unionId, Text jobId);
    void ProxyCreateRole(Text name, Text id, std::int32_t level, Text serverId, Text serverName, std::int32_t balance,
                         std::int32_t vip, Text unionName, Text createTime, Text upLvTime);

    // Sharing. A picture of type "0" is a file.
    void proxyShare(Text title, Text des, Text url, Text imgUrl, Text imgType);
    void proxyShareImage(Text imgUrl, Text imgType);
    void proxyShareText(Text text);

    // Pictures and recordings.
    void ProxyTailor(bool isCrop, Text quality, Text value);
    /// A quality up to 10 counts in tenths, a higher one in percent.
    void proxyOpenMultiPicker(Text maxCount, Text quality, Text value);
    void proxyVoiceRecordStart(Text path, bool enabledEnc);
    void startRecRecord(Text path);

    // What the native side calls.
    void proxyToGame(const std::string& strJson);
    /// Replies of this name hold a list of results, and go to the scripts only.
    static void addMultJsonKey(const std::string& key) { multKeys.push_back(key); }
    void nativeCodeToGame(const std::string& content);
    void OnAndroidKeyboard(Text height);
    void doCloseDataStation();
    // The app goes into the background and comes back.
    void SetPause();
    void SetResume();

    // What the replies lead to. Scripts may call these too.
    /// Once; the launch goes on from here.
    void OnInitSucceed(const std::string& info, const std::string& omCode);
    void OnInitFailed(const std::string& failInfo);
    void OnLoginSuccess(const std::string& loginInfoJson);
    void OnLoginSuccessWithoutToken();
    void OnLoginFailed(const std::string& reason);
    void OnLogout(const std::string& msg);
    void OnPaySuccess(const std::string& info);
    void OnPayFailed(const std::string& reason);
    void OnGetGameArea(const std::string& gameArea);
    const std::string& getGameArea() const { return gameArea_; }
    void OnSelectImagePath(const std::string& path);
    /// Paths with "|" between them.
    void onProxyOpenMultiPicker(Text result);
    Bytes getBytes(const std::string& path);

    static Ref<SDK> instance;  // every call to the native SDK goes through it; none until the first scene has made it
    static inline bool flag6 = true;              // the remote configuration writes it; no command differs by it
    static inline bool flag33 = false;            // every voice recording is encrypted
    static inline bool iosSelectImg_flag = true;  // for the photo tools
    static inline double diskFreeNum = 0;         // the last figure of `freeDiskSpace`
    bool m_sdkInitSuccess = false;
    bool flag12 = true;  // for the scripts
    std::int32_t AndroidKeyboardHeight = 0;

private:
    class Reply;
    static std::string callActivity(const std::string& method, const std::vector<std::string>& arguments = {});
    void recordPayment(const Value& order, const Value& cash, const Value& product, std::int32_t count,
                       const Value& callBackInfo, const Value& callBackUrl);

    static inline bool hasActivity_ = false;
    static inline std::string cachePath_;
    static inline std::optional<bool> isEmulator_;
    static inline std::vector<std::string> multKeys;

    std::string version_, channelCode_, channelVersion_, mac_, imei_, model_, arParams_, adCode_;
    std::string gameArea_;
    std::string payInfoJson;  // the last payment, for the scripts' report of it
    bool isPause = false;
    bool OnInitSucceed_bool = false;
};

}  // namespace dorvo
