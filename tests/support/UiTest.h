#pragma once
#include "support/Game.h"
#include "support/TouchScreen.h"

namespace dorvo::testing {

/// The whole app with its scripts started, on a screen of the design's size: a unit is a pixel. `canvas` is an empty
/// object below the UI root that fills the screen, so `box`, `tap` and `drag` work as they do without the app.
///
///     Ref<DorvoButton> button = box("ok", {0, 0, 100, 40})->add<DorvoButton>();
///     give("ok", button);
///     lua("ok:addEventListener('onClickEvent', function() clicked = true end)");
///     click({50, 20});
///
/// A test fails when it leaves something in `errors`.
class UiTest : public TouchScreen {
protected:
    UiTest();
    void TearDown() override;

    /// Opens the dressing room. The scripts know the main component as `main`.
    void startSampleGame();
    /// What a chunk returns in the game's own script state, or the message of its error.
    std::string lua(const std::string& chunk);
    /// Makes something a global of the scripts.
    void give(const std::string& name, const Value& value);
    /// Runs the frames in which queued hook-ups are done and the last click stops holding presses back.
    void settle() { frames(11); }
    /// A tap that nothing holds back.
    void click(Vector2 point) { settle(), tap(point); }

    std::string errors;  // those that were logged, one a line
    Game game{1 / 30.0};

private:
    int listener_;
};

}  // namespace dorvo::testing
