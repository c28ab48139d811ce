#pragma once
#include "scene/models/DorvoShowCompBase.h"

namespace dorvo {

/// Turns a model under the finger, a degree for each pixel. A tap on it sends the app event "ModelClientEvent".
///
/// With `UseRaycastHit` a press counts where the camera of the pop-up scenes shows a collider with "body" in its name.
/// Without, it counts anywhere on this widget.
class DorvoModelRotation : public DorvoShowCompBase {
public:
    static void describe(ClassOf<DorvoModelRotation>& it);
    void onStart() override;
    void onUpdate() override;

    /// None stops it from listening to the stage.
    void setRotObj(const Ref<SceneObject>& model);
    /// Whether it hears of presses anywhere on the stage.
    void enabledStateMouseEvent(bool enabled);

    Ref<SceneObject> targetModel;
    bool UseRaycastHit = true;
    bool EnableRot = true;
    bool bCameraHoveredCheck = false;  // a press on the UI doesn't reach the model
    bool dispatchClickModel = false;   // a press on any collider sends "ModelClientEvent" with its name
    /// The turn of one step to the left and to the right, in degrees. Each step writes the y of its own.
    Vector3 speed1{0, 5, 0}, speed2{0, -5, 0};

protected:
    void onPress(BaseEventData&) override;
    void onRelease(BaseEventData&) override;
    void onMouseMove(BaseEventData&) override;
    bool onClickHandleImpl() override;

private:
    void onStageDown(DorvoEvent&);
    void onStageUp(DorvoEvent&);
    void beginPress();
    void endPress();
    void followPointer();
    bool endedWhereItBegan() const;

    Vector2 pressedAt_{0}, followedTo_{0}, releasedAt_{0};
    bool m_isPress = false;
    bool m_mouseUpNeedSendEvent = false;  // of a press on the widget: it has never been far from where it began
};

}  // namespace dorvo
