#pragma once
#include "ui/DorvoPanel.h"
#include "ui/Parking.h"
#include "ui/popups/DorvoPopupwinData.h"

namespace dorvo {

/// Stands on the root of every pop-up's template, and says what kind of window that is.
///
/// It hides by moving out of view, so that its timers, scripts and layouts go on. However it ends, it is closed.
class DorvoPopupwin : public DorvoPanel {
public:
    static void describe(ClassOf<DorvoPopupwin>& it);

    void show(bool isFirst = false) override;
    void hide() override;
    void onCopied(const Component& original) override {
        parking_.follow(static_cast<const DorvoPopupwin&>(original).parking_, *this);
    }
    bool isShow() const override;
    /// Whether it is in view now, whatever was wished. One that isn't enabled only takes no clicks.
    bool isInView() const { return parking_.isShown(*this) && sceneObject().isActiveInHierarchy(); }

    /// Gives it the clips that all pop-ups share.
    void addAnim();
    void playAnim(const std::string& name);

    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;

    Ref<DorvoPopupwinData> popData;  // the request that opened it
    bool isConfirm = false;          // a dialog: modal, with the mask and the orders of the dialogs
    bool isModel = false;            // a mask keeps touches from what lies below
    float modelContainerAlpha = 1;   // of that mask
    bool isTop = false;              // its order is above those of ordinary windows
    bool have3DScene = false;        // it owns the 3D scene: the other windows close when it opens
    bool commHave3DScene = false;    // it shows a 3D scene that isn't its own
    bool isFullscreen = false;       // it is activated again when those above it have closed
    bool hideScene = false;
    bool visibleChangeNoMove = false;  // it hides as other widgets do
    Ref<Animation> popAnim;
    std::vector<Ref<SceneObject>> bindGos;                             // for the scripts
    std::int32_t startTime = 0, openTween = 0, backBtnEnabled = 2;     // for the scripts
    bool hideUI = false, hideRenderCam = false, useGlobalCam = false;  // for the scripts
    bool optBackCam = false, closeBySelf = false;                      // for the scripts
    bool closeByClick = true;  // for the scripts: no click closes it without them

protected:
    void onEnd() override;

private:
    bool isManaged() const;
    void settleMasks() const;

    Parking parking_{true};
};

}  // namespace dorvo
