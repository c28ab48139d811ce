#pragma once
#include <optional>

#include "core/DorvoBehaviour.h"
#include "ui/Letterbox.h"

namespace dorvo {

class Canvas;
class CanvasScaler;
class UILoading;

/// The one canvas under which the whole user interface lives. It fits the design of 640 by 1136 onto any screen: scaled
/// by height with blocks at the sides, or by width with blocks above and below.
class DorvoUIRoot : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoUIRoot>& it);
    static const Ref<DorvoUIRoot>& Instance() { return root; }

    void onStart() override;
    void onUpdate() override;

    const Ref<CanvasScaler>& getCanvsScaler() const { return scaler; }
    /// Whether a point of the screen lies in the block at the left or the right.
    bool checkClickInLeftOrRight(float x, float y);
    void resetWidthScale();
    void resetHeightScale();

    /// Shows the login loading screen, which the main component put below this root.
    void showUILoading();
    /// Finds it, unless it is known, shows it and tells the launch.
    void initUILoading();
    /// The wish is kept for a screen that comes later.
    void showUILoadingBG(bool show);
    void refreshShowUILoadingBG();
    void hideUILoading();
    const Ref<UILoading>& getUILoading() const { return loading_; }
    void movePopwinFront();

    static Ref<DorvoUIRoot> root;
    static std::int32_t c_DesignScreenWidth, c_DesignScreenHeight;
    static Ref<SceneObject> delUIobj;  // holds what waits for its destruction
    static Ref<CanvasScaler> scaler;
    static Ref<Canvas> uiCanvas;

    Ref<RectTransform> m_rootRT;
    float screenLeftWidth = 0;
    float screenTopHeight = 0;
    bool bCanvasScalerWidth = true;  // blocks at the sides
    Ref<SceneObject> cacheUIContainer, sceneContainer;

private:
    Ref<SceneObject> addContainer(const char* name);

    std::optional<Letterbox> letterbox_;  // from its start on
    Ref<UILoading> loading_;
    bool showLoadingBackground_ = true;
};

}  // namespace dorvo
