#pragma once
#include "app/TouchGestures.h"
#include "core/DorvoBaseLua.h"

namespace dorvo {

/// The framework base of the main component, and the one global game object: app-wide events are dispatched on it.
/// It drives the framework's work in each frame, and shuts everything down once.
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
    /// Shuts the framework down, once. The program ends after this frame.
    static void appQuit();

    static bool touchEnabled;  // one-finger slides are reported
    static bool quited;        // no disposal work is done and no script called any more
    static bool isPause;

protected:
    /// For a hook that the game fills.
    virtual void initAtlas() {}

private:
    TouchGestures gestures_;
};

}  // namespace dorvo
