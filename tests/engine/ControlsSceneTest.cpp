/*
 * Opens the packaged controls scene and taps, drags and scrolls its list of buttons, with the
 * names of the pressed ones gathered in one text.
 */
#include "engine/assets/Scenes.h"
#include "engine/files/Folders.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollRect.h"
#include "support/Paths.h"
#include "support/TouchScreen.h"

namespace dorvo {
namespace {

using ControlsSceneTest = testing::TouchScreen;

TEST_F(ControlsSceneTest, AListOfButtonsScrollsAndIsTapped) {
    registerEngineClasses();
    Folders::set({.packagedAssets = testing::contentFolder()});
    Scenes::open("controls");
    frames(1);
    Ref<SceneObject> list = SceneObject::find("UI Root/list");
    std::string pressed;
    for (const Ref<Button>& button : list->getBelow<Button>())
        button->onClick().add([&pressed, name = button->owner()->name()](const Value&) { pressed += name + " "; });

    tap({320, 960});
    EXPECT_EQ(pressed, "Red ");
    // The finger goes down on the list and moves it by 250, so letting go must not count as a
    // press. The same spot then holds Yellow instead of Red.
    drag({320, 300}, {320, 550}, 10);
    frames(10);
    release({320, 550});
    EXPECT_EQ(pressed, "Red ");
    tap({320, 960});
    EXPECT_EQ(pressed, "Red Yellow ");
    // Axis 1 at 0 is the lower end of the list.
    list->get<ScrollRect>()->setNormalizedPosition(1, 0);
    tap({320, 100});
    EXPECT_EQ(pressed, "Red Yellow Black ");
}

}  // namespace
}  // namespace dorvo
