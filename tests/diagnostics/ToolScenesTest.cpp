/*
 * Opens the developers' tool scenes and uses them by mouse and touch: a tool that marks the cells
 * of a grid and keeps them as text files, and a tester whose buttons run tweens, pictures, lists
 * and role effects. The grid tests compare three views of the same state, namely the marker
 * objects, the saved text and the picture on screen. The tester is driven partly through its scene
 * and partly as a bare component, whose target and chosen number are set before an operation is
 * called.
 */
#include "config/PackConfig.h"
#include "diagnostics/grid/check.h"
#include "diagnostics/trials/DorvoTest_gui.h"
#include "diagnostics/trials/testPlay.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Scenes.h"
#include "engine/data/Des.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Dropdown.h"
#include "engine/ui/controls/InputField.h"
#include "scene/roles/DorvoRoleMaterial.h"
#include "support/Frames.h"
#include "support/PanelControls.h"
#include "support/Pictures.h"
#include "support/UiTest.h"
#include "ui/CompGroup.h"
#include "ui/DorvoUIRoot.h"
#include "ui/widgets/lists/DorvoContainerComponent.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

class ToolScenesTest : public testing::UiTest {
protected:
    // Loading goes on over several frames, so this waits until the scene is the current one and
    // then gives it two frames to start. A failed ASSERT leaves just this helper, and the test
    // itself goes on.
    void open(const std::string& scene) {
        lua("Scenes.LoadSceneAsync('" + scene + "')");
        ASSERT_TRUE(testing::framesUntil([&] { return Scenes::current() == scene; }, 30));
        frames(2);
    }

    // Of the grid tool.
    template <class T>
    static T& control(const std::string& name) {
        // The object is looked up at each call, so no reference is held from one scene to the
        // next.
        return *SceneObject::find("Tool Root/panel/" + name)->get<T>();
    }
    void touch(const std::string& name) { tap(control<Transform>(name).position()); }
    // Press and release come before the same frame, so the tool has to notice a click that short.
    void clickMiddle() { Input::mouseDown(2), Input::mouseUp(2), frames(3); }
    // Saves through the tool's own field and button and returns the text as it stands on disk.
    std::string saved(const std::string& name) {
        control<InputField>("fileName").setText(name);
        touch("save");
        return Files::readText(check::configFolder() + "/" + name + ".txt");
    }
    // Lists the markers by the names of their objects, column before row, each followed by a
    // space.
    static std::string markers() {
        std::string names;
        for (const Ref<Image>& one : SceneObject::find("grid")->getBelow<Image>()) names += one->owner()->name() + " ";
        return names;
    }
};

TEST_F(ToolScenesTest, AGridIsMarkedSavedLoadedChangedAndSavedAsTheScreenShowsIt) {
    open("gridTool");
    // The two taps at (630, 20) hit one cell, so the second takes back the marker of the first.
    // The last tap, at the very edge, sets none.
    for (Vector2 point : {Vector2(50, 20), {100, 100}, {630, 20}, {630, 20}, {300, 3}}) tap(point);
    EXPECT_EQ(markers(), "1_0 2_2 ");
    touch("save");
    EXPECT_EQ(control<Text>("tip").text(), "麻烦大侠，创建一个文件名称。");
    std::string large = saved("large");
    // The marker 1_0 is the second number of the first row, and a row has sixteen. The last row
    // has no semicolon, so 27 of them stand for 28 rows.
    EXPECT_TRUE(large.starts_with("0,1,0,0,0,0,0,0,0,0,0,0,0,0,0,0;\r\n") && std::ranges::count(large, ';') == 27);
    EXPECT_TRUE(testing::screenLooksLike("grid_tool"));

    // The file is written before the middle clicks and before the list is opened, from which it is
    // then picked.
    Files::write(check::configFolder() + "/small.txt", "0,1;\r\n0,0");
    clickMiddle(), clickMiddle();
    touch("load");
    EXPECT_TRUE(control<Text>("tip").text().starts_with("不可重复选择")) << "the first counts as loaded";
    touch("files");
    // The place lies 105 units from the middle of the list's own button, where the entry for the
    // small grid shows once the list is open.
    tap(Vector2(control<Transform>("files").position()) - Vector2(0, 105));
    touch("load");
    EXPECT_EQ(markers(), "1_0 ");
    Screen::setSize(400, 568);  // half as large, with margins
    frames(2);
    // A screen of 400 by 568 shows 640 by 1136 at half size, 320 wide, with 40 left on either
    // side. The first tap takes 1_0 away, the second sets 0_1, and the third falls into the
    // margin.
    tap({300, 100}), tap({190, 500}), tap({20, 100});
    EXPECT_EQ(markers(), "0_1 ");
    clickMiddle();
    EXPECT_EQ(saved("small"), "0,0;\r\n1,0");

    Ref<check> grid = World::find<check>();
    // An empty file, rows of unequal length and a cell that is no number are each refused, and the
    // markers checked below show that a refused file leaves the grid as it was.
    for (const char* damaged : {"", "0,1;0", "0,x"}) {
        Files::write(check::configFolder() + "/bad.txt", damaged);
        EXPECT_THROW(grid->LoadFlower("bad.txt"), FormatError) << damaged;
    }
    // A name that would lead out of the folder is refused.
    EXPECT_THROW(grid->WriteFlowerTxt("../outside"), ArgumentError);
    EXPECT_EQ(markers(), "0_1 ");
    grid->LoadFlower("large.txt");
    // Loading and saving again gives the same text to the byte, line ends included.
    EXPECT_EQ(saved("again"), large);
}

TEST_F(ToolScenesTest, TheRightButtonMarksFreeCellsAndTheMiddleOneNone) {
    open("gridTool");
    // Unlike clickMiddle(), this holds the button for two frames before it lets go.
    auto press = [&](int button, Vector2 point) {
        Input::mouseMove(point), Input::mouseDown(button), frames(2);
        Input::mouseUp(button), frames(2);
    };
    press(1, {50, 20});
    // The right button does not take markers back, so this press must leave the one set just
    // before.
    press(1, {50, 20});                              // on its marker
    press(1, control<Transform>("tip").position());  // on the panel
    press(2, {100, 100});
    EXPECT_EQ(markers(), "1_0 ");
}

TEST_F(ToolScenesTest, TheTestScenesButtonsTweenItsFlowerAndShowAnEncipheredPicture) {
    open("testGui");
    int linkClicks = 0;
    // The link shows its click by a line in the log, so the test listens there and stops before
    // other buttons are used.
    int listener = log::listen([&](const log::Line& line) { linkClicks += line.message == "点击了 flower"; });
    tap({90, 448});
    log::stopListening(listener);
    EXPECT_EQ(linkClicks, 1);

    // 17 frames are a little over half a second, enough for each tween to reach its end before the
    // next begins.
    auto play = [&](const std::string& tween) { tap(testing::panelControl("onTween" + tween + "Test")), frames(17); };
    Ref<RectTransform> flower = SceneObject::find("Test Root/flower")->rectTransform();
    for (const char* tween : {"Alpha", "Width", "Height", "Position", "Rotation", "Scale"}) play(tween);
    EXPECT_NEAR(flower->sceneObject().get<Image>()->color().a, 0.1, 1e-5);
    EXPECT_EQ(flower->sizeDelta(), Vector2(200, 200));
    // One sum checks three results: x at -60, a turn of 90 degrees and a scale of 0.2.
    EXPECT_NEAR(flower->localPosition().x + flower->localEulerAngles().z + flower->localScale().x, -60 + 90 + 0.2,
                1e-3);
    // Pressed a second time, the button leads the scale back to 1.
    play("Scale");
    EXPECT_EQ(flower->localScale(), Vector3(1));
    play("Transform");
    EXPECT_NEAR(flower->localPosition().x, -150, 1e-3);
    EXPECT_EQ(flower->localScale(), Vector3(0.5f, 1, 1));

    PackConfig::GetInstance()->Picture_Key = PackConfig::GetInstance()->Picture_Vector = "8 letter";
    // The picture begins with its width 3 and height 2 as four bytes each, lowest first, and the
    // PNG follows. The length 8 is given because the text would otherwise end at its first zero
    // byte.
    std::string plain = std::string("\3\0\0\0\2\0\0\0", 8).append(view(Picture(3, 2).toPng()));
    Files::write(Folders::persistentData() + "/testImage.bytes", des::encrypt(plain, "8 letter", "8 letter"));
    tap(testing::panelControl("loadStart"));
    Ref<RawImage> picture = World::find<RawImage>();
    // A width of 3 proves that the picture was deciphered with the configured key and vector and
    // then decoded.
    EXPECT_TRUE(testing::framesUntil([&] { return picture->texture() && picture->texture()->width() == 3; }, 30));
}

TEST_F(ToolScenesTest, WithoutAUiRootWhatIsDraggedIsLiftedIntoTheTester) {
    open("testGui");
    Ref<SceneObject> item = box("item", {300, 700, 80, 80}, SceneObject::find("Test Root"));
    Ref<DorvoItemRender> render = item->add<DorvoItemRender>();
    render->setDragEnable(true);
    render->addDragEvent();
    settle();
    drag({340, 740}, {340, 600});
    // The item started below "Test Root", so its new parent shows that the drag moved it.
    EXPECT_EQ(item->transform().parent()->owner()->name(), "tweens");
}

TEST_F(ToolScenesTest, TheTesterWorksOnContainersBarragesAndRectangles) {
    Ref<DorvoTest_gui> tester = box("tester", {0, 0, 50, 50})->add<DorvoTest_gui>();
    // The operations run before the test gives the tester a target, so each must get along without
    // one.
    for (const Overloads& operation : classOf<DorvoTest_gui>().operations) ClassInfo::call(*tester, operation.name);

    Ref<SceneObject> tabs = Resources::load<SceneObject>("samples/widgets/tabs")->transform().find("bar")->owner();
    tester->testTarget = tabs = tabs->copy(canvas->rectTransform());
    tester->testComponentName = "DorvoHTabbar";
    settle();
    EXPECT_EQ(DorvoTest_gui::s_root, tester);
    Ref<DorvoContainerComponent> container(tabs->get<DorvoContainerComponent>());
    tester->testSelectID = 2;
    tester->onTestClickHandle();
    frames(3);
    EXPECT_EQ(container->selectedIndex(), 2);
    tester->testSelectID = 1;
    tester->onTestTab();
    EXPECT_EQ(container->getAllChildToCompGroup()->selectedIndex(), 1);

    // onTestRect() lays "function1" below "screenBlock" over the target, so both are built under
    // the UI root first.
    Ref<SceneObject> block =
        box("function1", {}, box("screenBlock", {0, 0, 640, 1136}, DorvoUIRoot::Instance()->owner()));
    tester->onTestRect();
    EXPECT_EQ(block->rectTransform()->worldCorners(), tabs->rectTransform()->worldCorners());

    tester->testTarget = Resources::load<SceneObject>("component/chat/barragePanel")->copy(canvas->rectTransform());
    settle();
    tester->onBarrageClickHandle();
    settle();
    EXPECT_TRUE(
        std::ranges::any_of(tester->testTarget->getBelow<Text>(), [](auto& one) { return !one->text().empty(); }));
}

TEST_F(ToolScenesTest, AClickOnTheTesterGivesARoleTheChosenEffect) {
    Ref<DorvoTest_gui> tester = box("tester", {0, 0, 50, 50})->add<DorvoTest_gui>();
    Ref<MeshRenderer> role = SceneObject::make("role")->add<MeshRenderer>();
    // The role gets a copy of the material, so that effects do not change the one all sprites use.
    role->setSharedMaterial(create<Material>(*Material::sprites()));
    role->sceneObject().add<DorvoRoleMaterial>();
    tester->testTarget = role->owner();
    // Choice 3 ends with effect 1, as choice 1 does, and 0 takes the effect away again.
    for (auto [chosen, effect] : {std::pair{1, 1}, {3, 1}, {2, 2}, {0, 0}}) {
        tester->testSelectID = chosen;
        click({25, 25});
        EXPECT_EQ(role->sharedMaterial()->get("_FunctionVector").vector4().x, effect) << chosen;
    }
}

TEST_F(ToolScenesTest, ADelayedEffectShowsAfterItsTimeAndNeverWithoutOne) {
    for (float time : {0.5f, 0.0f}) {
        Ref<testPlay> player = box("player", {})->add<testPlay>();
        player->time = time;
        player->effectObj = box("effect", {});
        player->effectObj->setActive(false);
        // 14 frames are about 0.47 s, just short of the delay, and four more make 0.6 s. With a
        // time of zero the object stays hidden.
        frames(14);
        EXPECT_FALSE(player->effectObj->isActive());
        frames(4);
        EXPECT_EQ(player->effectObj->isActive(), time > 0);
    }
}

}  // namespace
}  // namespace dorvo
