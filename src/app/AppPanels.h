#pragma once
#include <optional>
#include <string>

#include "app/PackagedPanel.h"

namespace dorvo {

class ARctrl;
class DorvoTouchUI;
class DorvoVideo;
class GameuiPanel;
class GameVideoPlayer;
class Replay;
class VoiceChatManager;

/// The panels and helpers of which the app has one. All but the repair panel are made when they are first asked for.
class AppPanels {
public:
    AppPanels();
    ~AppPanels();

    void makeRepairPanel();
    Ref<DorvoVideo> getVideo();
    Ref<DorvoTouchUI> getTouch();
    void setTouchUIVisible(bool visible);
    Ref<Replay> getReplay();
    /// Answers whether the view has found its target. Without a key it takes that of the SDK.
    bool startAR(const std::string& key);
    void hideAR();
    Ref<VoiceChatManager> createVoiceChat(const std::string& openId, const Bytes& authBuffer, const std::string& appId);
    static void setShakePhoneEnabled(bool enabled, float checkDistance, bool vibrate);

    // Scripts read and replace them.
    Ref<GameuiPanel> repairPanel;
    Ref<GameVideoPlayer> videoPanel;
    Ref<VoiceChatManager> voiceChat;
    static Ref<DorvoTouchUI> touchUI;
    static inline std::optional<std::string> arKey;

private:
    PackagedPanel repairTemplate_{"gui/scene/gameuipanel", "gameuipanel"};
    PackagedPanel videoTemplate_{"gui/scene/videopanel", "videopanel"};
    PackagedPanel touchTemplate_{"gui/global/touch", "openTouch", 3};
    PackagedPanel arTemplate_{"ar/arp", "ar"};
    Ref<Replay> replay_;
    Ref<ARctrl> arView_;
};

}  // namespace dorvo
