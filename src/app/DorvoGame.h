#pragma once
#include "core/DorvoBaseLua.h"
#include "engine/object/Math.h"

namespace dorvo {

/// The framework base of the main component, and the one global game object: app-wide events are dispatched on it.
/// It drives the framework's work in each frame, turns touches into slides, and shuts everything down once.
class DorvoGame : public DorvoBaseLua {
public:
    static void describe(ClassOf<DorvoGame>& it);

    void onCreated() override;
    void onStart() override;
    virtual void changeServer() {}
    void onUpdate() override;
    void onQuit() override { appQuit(); }
    void onAppPause(bool paused) override;
    void onAppFocus(bool focused) override;

    /// Into the background and back. A second notice in the same direction changes nothing.
    void pauseTime();
    void resumeTime();
    static void appQuit();

    static bool touchEnabled;  // one-finger slides are reported
    static bool quited;        // no disposal work is done and no script called any more
    static bool isPause;

protected:
    /// For a hook that the game fills.
    virtual void initAtlas() {}

private:
    /// One finger on its way: a slide is reported from where the last report ended.
    struct Finger {
        Vector2 start{0}, end{0};
        bool sending = false;
    };
    struct Slide {
        std::int32_t direction = 0;
        Vector2 way{0};
    };
    void oneFingerTouchUpdate();
    void twoFingerTouchUpdate();
    void checkTwoTouchMoveDorvoEvent(std::int32_t index, Finger& finger, Slide& slide);
    void sendTwoTouchMoveDorvoEvent(const Slide& first, const Slide& second);

    Finger single_, fingers_[2];
};

}  // namespace dorvo
