#pragma once
#include "core/DorvoManaBase.h"
#include "engine/input/Key.h"

namespace dorvo {

class DorvoEvent;

/// Reads mouse and keyboard outside the UI's own pointer events: presses on the stage, the quit key, and the short
/// while after a click in which no other counts. Its events go to the app.
class DorvoInputManager : public DorvoManaBase {
public:
    struct Dir {
        enum : std::int32_t {
            Left = 1,
            Right,
            Top,
            Bottom,
            None,
            LeftAndTop = 5,
            LeftAndBottom,
            RightAndTop,
            RightAndBottom
        };
    };
    static void describe(ClassOf<DorvoInputManager>& it);
    static const Ref<DorvoInputManager>& Instance();

    static void init() {}
    static void onFrame();
    /// A click was delivered: others wait for the next frames.
    static void buttonClick();
    static bool isButtonClick() { return buttonClick_; }
    /// Disables input for some seconds.
    static void setdisabledTime(std::int32_t seconds);
    /// Sends the app event "quitGameEvent".
    static void openQuitWin();
    /// Quits: the answer to the question whether to.
    static bool okBtnClickHandle(const Value&);

    // All of these answer "nothing" while input is disabled.
    static bool GetLeftMouseDown() { return GetMouseButtonDown(0); }
    static bool GetLeftMouseUp() { return GetMouseButtonUp(0); }
    static bool GetRightMouseDown() { return GetMouseButtonDown(1); }
    static bool GetMiddleMouseDown() { return GetMouseButtonDown(2); }
    static bool GetLeftMouseDowning() { return GetMouseButton(0); }
    static bool GetMouseButtonDown(std::int32_t button);
    static bool GetMouseButtonUp(std::int32_t button);
    static bool GetMouseButton(std::int32_t button);
    static float getScrollWheel();
    /// Keys answer in any case.
    static bool GetKeyDown(Key key);

    /// The topmost UI object under the mouse, or none.
    static Ref<SceneObject> OnePointColliderObject();
    /// The direction of a joystick.
    static std::int32_t getDir(float x, float y);
    // Joysticks are widgets: there is none of the stage's own.
    static bool showJoyStick() { return false; }
    static void hideJoyStick() {}

    static inline std::int64_t mouseDown_n = 0, mouseUp_n = 0;  // the frames of the last left press and release

private:
    static void countFrame();
    static void sendStageEvent(const char* name, Ref<DorvoEvent>& event);

    static Ref<DorvoInputManager> sinstance_;
    static Ref<DorvoEvent> leftMouseDownEvt_, leftMouseUpEvt_, rightMouseDownEvt_;  // made once, sent again and again
    static bool buttonClick_;               // false while the last click still counts
    static std::int32_t framesSinceClick_;  // -1: none
    static std::int32_t framesDisabled_, secondsDisabled_;
};

}  // namespace dorvo
