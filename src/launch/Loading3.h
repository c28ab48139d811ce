#pragma once
#include <vector>

#include "launch/LaunchStage.h"

namespace dorvo {

/// The first stage. It reads the app's and the cache's "AppConfig.xml", asks all mirrors at once for "clientConf.json"
/// and takes the first answer that can be read. A cache that doesn't fit is emptied, and the launch begins again.
/// Then it starts the SDK, whose answer begins the update stage.
class Loading3 : public LaunchStage {
public:
    static void describe(ClassOf<Loading3>& it);
    Loading3();
    ~Loading3() override;

    void init();
    /// One attempt: a request to every mirror.
    void loadHttpVersion();
    /// The update stage has begun: the SDK isn't waited for any longer.
    void stopWaitingForSDK();

    /// On phones the channel is part of the remote paths.
    static void takeChannelCode();

private:
    // The local records.
    void loadPackageConfig();
    void after_loadPackageConfig(const std::string& text);
    void loadCacheVersion();
    void onLoaderComplete2(const std::string& text);
    void afterLuaZip();
    void _restartGame();
    void resetValue();
    void later_init(const Arguments&);
    bool restartAgain(const Value&);

    // The mirrors.
    void _loadHttpVersion(const std::string& mirror);
    void onLoaderComplete(DorvoEvent& event);
    void takeMirror(const std::string& url);
    void onLoadError2(DorvoEvent& event);
    void ruleOutMirror();
    void _checkLoadComplete(const Arguments&);
    void endAttempt();
    bool ParseXml(const std::string& text);
    void onLoadError();
    void enterGameCheckNet(const Callback<bool(const Value&)>& retry);
    bool retry2(const Value&);
    bool quitGame(const Value&);

    // With the remote record in place.
    void ParserXML2();
    void ApplyIDFA();
    void onTrackingAnswer(DorvoEvent&);
    void IDFA_back();
    void onInitFailed(DorvoEvent&) { offerSDKAgain({}); }
    void offerSDKAgain(const Arguments&);
    bool retrySDK(const Value&);

    std::vector<Ref<DorvoLoader>> httploaders;  // of this attempt
    std::size_t mirrorsLeft_ = 0;
    bool hasAnswer_ = false, hasUnreadableAnswer_ = false;
    bool onLoaderComplete_bool = false;     // an answer was taken
    std::int32_t _loadHttpVersion_n = 0;    // the time-out of the attempt
    std::int32_t loadClientConf_loadn = 0;  // attempts that had only unreadable answers
    std::int32_t restarts_ = 0;
    std::int32_t confirmWin_n = closed;
    bool waitsForTracking_ = false, waitsForSDK_ = false;
    std::int32_t sdkTimeout_ = 0;
};

}  // namespace dorvo
