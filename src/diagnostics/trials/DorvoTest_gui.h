#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoContainerComponent;
class DorvoTextLink;

/// Tries widgets, tweens and materials by hand: the buttons of a test scene call its operations, which work on
/// `testTarget` and do nothing without one. See the scene "testGui". It logs the clicks on the links of its own text.
class DorvoTest_gui : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoTest_gui>& it);

    // On the container of the class `testComponentName`: select `testSelectID`, in itself or in the group of its items.
    void onTestClickHandle();
    void onTestTab();

    // Tweens of half a second.
    void onTweenAlphaTest();
    void onTweenHeightTest();
    void onTweenWidthTest();
    void onTweenPositionTest();
    void onTweenRotationTest();
    /// Shrinks it, or lets it grow back.
    void onTweenScaleTest();
    /// Moves, turns and scales this object, and lets the target follow.
    void onTweenTransformTest();

    /// Sends a line across the target's barrage.
    void onBarrageClickHandle();
    /// A click on this object does it too. By `testSelectID` the target's role material turns plain (0), shines (1),
    /// dissolves (2) or brightens (3).
    void onShaderClickHandle();
    /// Lays "UI Root/screenBlock/function1" over the target.
    void onTestRect();
    void onFloatTipClickHandle() {}

    void onStart() override;
    void onEnabled() override;
    void onDisabled() override;

    /// The first that has started. Where there is no UI root, what is dragged is lifted into it.
    static Ref<DorvoTest_gui> s_root;

    Ref<SceneObject> testTarget;
    std::string testComponentName;
    std::int32_t testSelectID = -1;

private:
    Ref<DorvoContainerComponent> container() const;
    template <class T>
    Ref<T> onTarget() const;
    void onSelfClick(BaseEventData&) { onShaderClickHandle(); }
    void onLinkClick(const Value& name);
};

}  // namespace dorvo
