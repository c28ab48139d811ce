#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/object/FirstUse.h"

namespace dorvo {

class DorvoButton;
class DorvoText;
class NetCheckJsonData;

/// The repair panel: help for a player whose game doesn't work. It needs no scripts.
///
/// Its floating button opens a first window, which leads to a confirmation. That uploads the log, counts down, deletes
/// what was downloaded and quits, so that the next start fetches everything anew. Scripts can also open the window that
/// only uploads the log, and have the phone check the addresses that the game has used.
class GameuiPanel : public DorvoBehaviour {
public:
    static void describe(ClassOf<GameuiPanel>& it);

    /// With its floating button.
    void show(bool isFirst = false) override;
    /// With all its windows. A countdown goes on.
    void hide() override;
    void showUploadLog();
    /// Makes the confirmation ready to be shown.
    void showUI();
    /// The repair itself. An editor stays open.
    void clear();
    /// Turns the first window to the check of the network. None of its buttons leads there.
    void onXFclickHandle123() { showTopic(true); }

    // The check of the network. Each address is noted once.
    /// Without its query.
    static void addReportURL(const std::string& url);
    static void addSocket(const std::string& host, std::int32_t port);
    static void clearReport();
    static void clearSocket();
    void netCheck(const std::optional<std::string>& userId, const std::optional<std::string>& serverId);

    // Of the confirmation's two backgrounds. The first pair is for the scripts.
    std::int32_t c_bgheight1 = 386, c_bg2height1 = 156;
    std::int32_t c_bgheight2 = 358, c_bg2height2 = 119;

    static inline std::vector<std::string> report_urls, socket_urls;
    static FirstUse<NetCheckJsonData> jsonData;
    static inline std::optional<std::string> game_userId, game_serverId;

protected:
    void myAwake() override;

private:
    using Handler = void (GameuiPanel::*)(DorvoEvent&);
    void bind(const Ref<DorvoButton>& button, Handler onClick, const std::string& label = {});
    void showTopic(bool network);
    void closeRepairWindows();
    void showCountdown();
    void onTick(const Arguments&);
    void _netCheck();

    void onOpen(DorvoEvent&);
    void onClose(DorvoEvent&) { closeRepairWindows(); }
    void onRepairTopic(DorvoEvent&) { showTopic(false); }
    void onAskForRepair(DorvoEvent&);
    void onNetCheck(DorvoEvent&) { _netCheck(); }
    void onShowConfirmation(DorvoEvent&) { showUI(); }
    void onConfirm(DorvoEvent&);
    void onUpload(DorvoEvent&);
    void onRepairAtOnce(DorvoEvent&) { clear(); }

    WidgetPart<SceneObject> bgImg{this, "bg"};  // keeps touches from the game while a window is open
    WidgetPart<DorvoButton> xfBtn{this, "btnXF"};
    // The first window.
    WidgetPart<DorvoPanel> confinWin2{this, "confirmWin2"};
    WidgetPart<DorvoText> m_txtInfo3{this, "confirmWin2/txtInfo"};
    WidgetPart<DorvoButton> m_btnClose4{this, "confirmWin2/c"}, m_btnXiuFu44{this, "confirmWin2/xf"};
    WidgetPart<DorvoButton> m_btnXiuFu55{this, "confirmWin2/btnClose"}, m_btnXiuFu555{this, "confirmWin2/btnClose2"};
    // The confirmation.
    WidgetPart<DorvoPanel> confinWin{this, "confirmWin"};
    WidgetPart<DorvoText> m_txtInfo{this, "confirmWin/txtInfo"};
    WidgetPart<RectTransform> m_bg{this, "confirmWin/bg"}, m_bg2{this, "confirmWin/bg2"};
    WidgetPart<DorvoButton> m_btnXiuFu{this, "confirmWin/btnXiuFu"}, m_btnOK{this, "confirmWin/btnOK"};
    WidgetPart<DorvoButton> m_btnClose{this, "confirmWin/btnClose"}, m_btnClose2{this, "confirmWin/btnClose2"};
    // The window that uploads the log, and shows the countdown.
    WidgetPart<DorvoPanel> logWin{this, "uploadWin"};
    WidgetPart<DorvoText> m_txtInfo2{this, "uploadWin/txtInfo"};
    WidgetPart<DorvoButton> m_btnXiuFu2{this, "uploadWin/btnXiuFu"}, m_btnClose3{this, "uploadWin/btnClose2"};

    std::int32_t maxStep = 0;  // the seconds that are left of the countdown
    std::int32_t countdownTimer_ = 0;
};

}  // namespace dorvo
