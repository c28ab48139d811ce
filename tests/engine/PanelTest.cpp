/*
 * Touches panels that a component builds anew in each update and checks who gets the touch, the
 * panel or the full-screen game button beneath it. Controls keep no values of their own: the
 * component passes its fields in and stores what comes back. Frames must run between a touch and
 * its check, as only the next update reads it.
 */
#include "engine/drawing/Screen.h"
#include "engine/panels/Panel.h"
#include "engine/ui/controls/Button.h"
#include "support/PanelControls.h"
#include "support/Pictures.h"
#include "support/TouchScreen.h"

namespace dorvo {
namespace {

using testing::panelControl;

struct Tools : Component {
    static void describe(ClassOf<Tools>& it) { it.extends<Component>(); }

    void onUpdate() override {
        Panel window({20, 20, 228, 60}, "tools");
        speed = window.slider(speed, 1, 3);
        on = window.toggle(on, "sound");
        window.beginRow();
        clicks += window.button("go", 60);
        window.greyed = true;
        // Greyed, so a tap adds no click here, but it doesn't fall through to the game either.
        clicks += window.button("撤销");
        window.endRow();
        window.greyed = false;
        window.label("<color=yellow>A line</color> that is too long for the window, so that it wraps");

        Panel area({20, 250, 200, 100});
        area.fontSize = 24;
        area.color = {0, 0, 1, 1};
        area.label("free");
    }

    float speed = 2;
    bool on = false;
    int clicks = 0;
};

class PanelTest : public testing::TouchScreen {
protected:
    PanelTest() {
        Screen::setSize(300, 300);
        box("game", {0, 0, 300, 300})->add<Button>()->onClick().add([this](const Value&) { ++gameClicks; });
        // Panels exist only after an update, so one frame has to pass before a control can be
        // found by its text.
        frames(1);
    }

    Ref<Tools> tools = SceneObject::make("tools")->add<Tools>();
    int gameClicks = 0;
};

TEST_F(PanelTest, ControlsAnswerTheTouchesOnThemselvesAndLeaveTheRestToTheGame) {
    for (const char* text : {"go", "撤销", "sound", "tools"}) tap(panelControl(text));
    EXPECT_TRUE(tools->clicks == 1 && tools->on && gameClicks == 0);
    tap(panelControl("free"));
    EXPECT_EQ(gameClicks, 1);

    Vector2 go = panelControl("go"), outside{290, 10};
    // A press belongs to where it began: neither dragging off the button nor onto it counts as a
    // click.
    for (auto [from, to] : {std::pair{go, outside}, {outside, go}}) {
        drag(from, to);
        EXPECT_EQ(Panels::press().has_value(), from == go);
        release(to);
        frames(1);
    }
    EXPECT_TRUE(tools->clicks == 1 && gameClicks == 1 && !Panels::press());

    // Starts at the slider's middle, value 2. Moving 50 pixels left gives 1.5, even though the
    // finger has left the slider downwards; at x = 0 the value stops at 1.
    drag({134, 240}, {84, 100});
    EXPECT_FLOAT_EQ(tools->speed, 1.5f);
    moveTo({0, 0});
    release({0, 0});
    EXPECT_EQ(tools->speed, 1);

    // Without updates the window is gone, and the same spot belongs to the game.
    tools->setEnabled(false);
    frames(1);
    tap(go);
    EXPECT_EQ(gameClicks, 2);
}

TEST_F(PanelTest, TheyShowOnTopAndAreNotPaintedAgainWhileNothingChanges) {
    tools->on = true;
    frames(1);
    EXPECT_TRUE(testing::screenLooksLike("panels"));
    std::uint64_t version = Screen::version();
    frames(3);
    EXPECT_EQ(Screen::version(), version);
}

}  // namespace
}  // namespace dorvo
