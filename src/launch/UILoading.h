#pragma once
#include "core/DorvoBehaviour.h"
#include "core/WidgetPart.h"

namespace dorvo {

class DorvoButton;
class DorvoCheckBox;
class DorvoCheckGroup;
class DorvoImage;
class DorvoProgressBar;
class DorvoText;
class DorvoTextArea;

/// The loading screen: a bar, a line that says what is going on, and the version. While packages download it shows
/// changing pictures, and offers a panel with up to three download lines.
class UILoading : public DorvoBehaviour {
public:
    static void describe(ClassOf<UILoading>& it);
    UILoading();
    ~UILoading() override;
    /// The one that the UI root shows; none before and after.
    static Ref<UILoading> shown();

    /// From 0 to 1, at once or over some seconds. While the bar moves, the line tells its percentage.
    void setProgress(float value, bool tween, float time);
    void addInfo(const std::string& text, bool stopTween);
    /// Shows the version as it is now.
    void showBB();

    /// With `pic` also what belongs to the changing pictures.
    void showBG(bool show, bool pic);
    void showPicRound();
    void stopPicRound();
    static void clearPicCache();
    /// Asked for while expansions download. This screen has no music.
    void playBGSound() {}

    void showLineButton(bool show);
    bool isLineButtonShown();
    void hideAllCB();
    /// Offers a line, from 0.
    void showCB(std::int32_t index);
    /// Ticks the line that is in use.
    void RefreshXianLuPanel();
    void hideXianLu();
    /// -1 before there was a choice.
    std::int32_t getSelectIndex() const { return m_selectIndex; }

protected:
    void myAwake() override;
    void onEnd() override;

private:
    static constexpr std::int32_t boxCount = 3;

    void onPress(DorvoEvent& event);
    void showPicture(std::int32_t index);
    void drawImage(const Arguments&);
    void onBtnLeftHandle(DorvoEvent&);
    void onBtnRightHandle(DorvoEvent&);
    void onBtnXianLu(DorvoEvent&);
    void onClose(DorvoEvent&) { hideXianLu(); }
    void onCB(DorvoEvent& event);
    void resetSelectCDN();
    /// None for a line that has no box.
    Ref<DorvoCheckBox> box(std::int32_t index);

    WidgetPart<DorvoImage> m_bg{this, "bg"}, m_bg2{this, "bg2"};
    WidgetPart<DorvoTextArea> m_TextArea{this, "TextArea"};  // nothing is written there so far
    WidgetPart<DorvoButton> m_btnLeft{this, "btnLeft"}, m_btnRight{this, "btnRight"};
    WidgetPart<DorvoProgressBar> m_progressBar{this, "progressBar"};
    WidgetPart<DorvoText> m_txtProgress{this, "txt1"}, m_txtDownLoad{this, "txtDownLoad"};
    WidgetPart<DorvoText> m_txtCurBanBen{this, "txtCurNum"};
    WidgetPart<DorvoButton> m_btnXianLu{this, "btnXianLu"}, m_btnClose{this, "panelXianLu/btnClose"};
    WidgetPart<SceneObject> m_panelXianLu{this, "panelXianLu"};
    WidgetPart<DorvoCheckGroup> m_DorvoCheckGroup{this, "panelXianLu/cg"};
    WidgetPart<DorvoCheckBox> m_DorvoCheckBox1{this, "panelXianLu/cg/cb1"};
    WidgetPart<DorvoCheckBox> m_DorvoCheckBox2{this, "panelXianLu/cg/cb2"};
    WidgetPart<DorvoCheckBox> m_DorvoCheckBox3{this, "panelXianLu/cg/cb3"};
    std::int32_t m_selectIndex = -1;
};

}  // namespace dorvo
