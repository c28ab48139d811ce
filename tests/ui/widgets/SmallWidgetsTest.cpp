/*
 * Exercises the small widgets through the Lua interface that game scripts use, and partly through
 * C++ and simulated touches. A test either copies a sample page, whose helper functions record
 * events as text, or builds its objects by hand; it then runs script chunks and steps frames until
 * tweens, loads and redraws have happened. Lua globals such as `w` live on between chunks, so the
 * steps of a test build on each other and can't be reordered. Much of it guards what happens
 * around copying: a copied widget must carry over a changed or hidden state and still find its way
 * back.
 */
#include "app/DorvoGame.h"
#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Resources.h"
#include "engine/object/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/events/EventSystem.h"
#include "support/Frames.h"
#include "support/GalleryTest.h"
#include "ui/widgets/controls/FixedJoystickHandler.h"
#include "ui/widgets/controls/Joystick.h"
#include "ui/widgets/images/UIRadar.h"
#include "ui/widgets/overlays/DorvoPopupCell.h"
#include "ui/widgets/overlays/HighlightMask.h"

namespace dorvo {
namespace {

/// The templates of the sample screen, without its scripts.
class SmallWidgetsTest : public testing::UiTest {
protected:
    /// A new copy, whose widgets haven't had a frame. The scripts have `get(path, class)` for them, and
    /// `note(widget, event)`, after which `heard()` tells the data of each such event.
    void copy(const std::string& page) {
        // One test may load several pages in turn. The old one goes first, so that touches and
        // lookups meet only the new copy.
        if (root) root->destroyNow();
        root = Resources::load<SceneObject>("samples/widgets/" + page)->copy(canvas->rectTransform());
        give("root", root);
        // `noted` is local to this chunk and shared by `note` and `heard` alone, so a new page
        // starts with an empty record. Reading it also clears it: each expected text holds just
        // the events since the last `heard()`, each ended by a semicolon.
        lua(R"(local noted = ''
               function get(path, class) return root.transform:Find(path):GetComponent(class) end
               function note(widget, name)
                   widget:addEventListener(name, function(event) noted = noted .. tostring(event.data) .. ';' end)
               end
               function heard() local all = noted noted = '' return all end)");
    }
    void touch(const std::string& path) {
        click(testing::GalleryTest::middleOf(root->transform().find(path)->owner()));
    }
    /// A button that swaps sprites, with a label and a widget, which the scripts know as `w`.
    Ref<SceneObject> button(const std::string& widget, const Ref<SceneObject>& parent = nullptr) {
        Ref<SceneObject> made = box("first", {10, 20, 50, 50}, parent);
        made->get<Image>()->setSprite(create<Sprite>());
        // A box comes with an Image. It is taken off the label before the Text is added, so that
        // the label draws text only.
        box("Label", {0, 0, 50, 20}, made)->get<Image>()->destroyNow();
        made->transform().find("Label")->sceneObject().add<Text>();
        made->add<Button>()->setTransition(Selectable::Transition::spriteSwap);
        made->get<Button>()->setSpriteState({.highlighted = nullptr, .pressed = create<Sprite>(), .disabled = nullptr});
        // The widget is added last, when the image, the label and the button with its sprites are
        // already in place.
        give("w", made->add(ClassRegistry::require(widget)));
        return made;
    }
    /// Chunks, each with what it returns.
    void expect(std::vector<std::pair<std::string, std::string>> steps) {
        for (auto& [chunk, expected] : steps) EXPECT_EQ(lua(chunk), expected) << chunk;
    }

    Ref<SceneObject> root;
};

TEST_F(SmallWidgetsTest, AnInputTellsEachChangeOnceAndClean) {
    copy("inputs");
    lua("w = get('name', 'DorvoInput') note(w, 'onChangeEvent')");
    // Text is cleaned before it is told: emoji are dropped and a space breaks up `<quad`. The
    // second step cleans to the same `ab` as the first and is still told. The length limit counts
    // the added space, so with 5 characters `<quad` ends as `< qua`; the lone semicolon before it
    // is the event for the empty text.
    expect({{"w.text = 'a😀b' return heard()", "ab;"},
            {"w.text = 'ab😀' return heard()", "ab;"},
            {"w.text = '<quad size=9>' return heard()", "< quad size=9>;"},
            {"w.bFilterEmoji = false w.text = '😀<quad' return heard()", "😀< quad;"},
            {"w.text = '' w.maxChar = 5 w.text = '<quad' return heard()", ";< qua;"},
            {"w.isPassword, w.readOnly = true, true return w.isPassword and w.readOnly", "True"},
            {"w.isPassword = false return w.isPassword", "False"},
            {"return root:AddComponent('DorvoInput').maxChar", "-1"}});
    // The listener sets the text again from inside the event, so a second event starts before the
    // first has ended. By default both calls get the same event object; with `flag3` off each gets
    // its own.
    lua(R"(w:addEventListener('onChangeEvent', function(event)
               table.insert(events, event)
               if w.text == 'x' then w.text = 'y' end
           end))");
    expect(
        {{"events = {} w.text = 'x' return #events == 2 and events[1] == events[2]", "True"},
         {"DorvoInput.flag3 = false events = {} w.text = 'x' return #events == 2 and events[1] ~= events[2]", "True"}});
}

TEST_F(SmallWidgetsTest, AGroupTellsOnlyWhatThePlayerSwitchesOn) {
    copy("choices");
    // `states()` gives a letter for each selected box, a space, and then the events. The group and
    // the large box are both noted, so one touch that switches on gives `true;` twice.
    lua(R"(small, medium, large = get('size/small', 'DorvoCheckBox'), get('size/medium', 'DorvoCheckBox'),
                                  get('size/large', 'DorvoCheckBox')
           function states() return (small.selected and 'S' or '') .. (medium.selected and 'M' or '')
                                 .. (large.selected and 'L' or '') .. ' ' .. heard() end
           note(large, 'onChangeEvent') note(get('size', 'DorvoCheckGroup'), 'onChangeEvent')
           small.selected = true)");
    frames(2);
    // Selecting from a script gives no event, so nothing follows the space.
    EXPECT_EQ(lua("return states()"), "S ") << "the template's choice doesn't come back at the first frame";
    touch("size/large");
    EXPECT_EQ(lua("large:getGroup().allowSwitchOff = true return states()"), "L true;true;");
    // With `allowSwitchOff` on, a second touch clears the box. Just one `false;` is heard, from
    // the box itself, since the group keeps quiet about switching off.
    touch("size/large");
    EXPECT_EQ(lua("return states()"), " false;");
    EXPECT_FALSE(root->transform().find("size/large/mark")->sceneObject().isActive());
    lua("get('size/large', 'Toggle').interactable = false");
    touch("size/large");
    // The first line shows that a box that isn't interactable ignores the touch. After that a
    // disposed neighbour must not disturb the calls on the others, and neither of the script's
    // changes gives an event.
    expect({{"return states()", " "},
            {"medium:Dispose() large:setSelected(true) return states()", "L "},
            {"DorvoCheckBox.flag1 = false large:getGroup():closeAllCB() return states()", " "}});
    // With `flag1` off, `closeAllCB` clears the selection but leaves the mark as it was.
    EXPECT_TRUE(root->transform().find("size/large/mark")->sceneObject().isActive());
}

TEST_F(SmallWidgetsTest, AComboBoxCountsFromOne) {
    copy("choices");
    // Index 0 means that nothing is chosen. An empty line counts as a line, so `a||c` has three,
    // and filling the list chooses the first without an event: `31a` is count 3, index 1, value a.
    // Indices outside 1 to 3 are ignored, which leaves 3 in place.
    expect({{"w = get('season', 'DorvoComboBox') note(w, 'onChangeEvent') return w.selectedIndex", "0"},
            {"w:setDataProviderLua('a||c') return w.dataProvider.Count .. w.selectedIndex .. w.value", "31a"},
            {"w.selectedIndex = 3 return heard() .. w.value", "3;c"},
            {"w.selectedIndex = 0 w.selectedIndex = 4 return heard() .. w.selectedIndex", "3"},
            {"w.dataProvider = {'x', 'y', 'z'} return heard() .. w.value", "x"}});
}

TEST_F(SmallWidgetsTest, ARefilledComboBoxOffersNoOldLine) {
    copy("choices");
    lua("w = get('season', 'DorvoComboBox') w:setDataProviderLua('a|b|c')");
    // The touch opens the list. Its lines show the old data, so refilling has to take the open
    // list away by the next frame.
    touch("season");
    ASSERT_TRUE(root->transform().find("season/List"));
    lua("w:setDataProviderLua('x|y')");
    frames(1);
    EXPECT_FALSE(root->transform().find("season/List"));
}

TEST_F(SmallWidgetsTest, ABarMovesFrameByFrameUntilItIsSet) {
    copy("bars");
    lua(R"(w = get('progress', 'DorvoProgressBar') steps = 0
           w:addEventListener('onProgressEvent', function() steps = steps + 1 end)
           w:addEventListener('onCompleteEvent', function(event)
               ended = steps .. ' ' .. w.value .. ' ' .. tostring(event.target)
           end)
           w:tweenToVal(0, 0.1))");
    // Six frames are more than the 0.1 seconds asked for, yet `ended` is still nil, which arrives
    // here as an empty text: this first request tells no completion.
    frames(6);
    EXPECT_EQ(lua("w:tweenToVal(60, 1) return ended"), "");
    frames(32);
    // The text is put together inside the completion listener, so it proves that the value is
    // already 60 there, after 29 progress events.
    EXPECT_EQ(lua("return ended"), "29 60 nil");
    lua("ended = nil w:tweenToVal(0, 1)");
    frames(10);
    // Setting the value directly drops the running tween, which then neither moves the bar any
    // more nor tells a completion.
    lua("w.value = 77");
    frames(30);
    EXPECT_EQ(lua("return w.value .. tostring(ended)"), "77nil");
    // The bar already stands at 77, so the second request has no way to go. It must still cancel
    // the first, or the bar would wander off to 60.
    lua("w:tweenToVal(60, 1) w:tweenToVal(77, 1)");
    frames(30);
    EXPECT_EQ(lua("return w.value .. tostring(ended)"), "77nil") << "what was asked last wins";
}

TEST_F(SmallWidgetsTest, APageBarCutsItsListAndStaysInsideIt) {
    copy("bars");
    // `shown()` joins the items told since the last call, the page out of the number of pages, and
    // an arrow for each enabled button. A `-` stands for no event or for one with an empty list.
    // The event's list is counted from 0, pages from 1.
    lua(R"(w = get('pages', 'DorvoPageBar') w.size = 4
           w:addEventListener('onChangeEvent', function(event)
               for i = 0, event.data.Count - 1 do items = (items or '') .. event.data[i] end
           end)
           function shown()
               local all = (items or '-') .. ' ' .. w.currPage .. '/' .. w:getMaxPage() .. ' '
               items = nil
               return all .. (get('pages/btnPre', 'DorvoButton'):isEnable() and '<' or '')
                          .. (get('pages/btnNext', 'DorvoButton'):isEnable() and '>' or '')
           end)");
    // Ten items at 4 a page make three pages, the last with 8 and 9. Page numbers are clamped: 5
    // becomes 3 and 0 becomes 1. In the fifth step the value under the key `more` counts as an
    // eighth item, so page 2 is full. At size 100 there is only one page, so page 2 is empty, and
    // at size 0 there are no pages and the answer is nil.
    expect({{"w:setDataProviderLua({0, 1, 2, 3, 4, 5, 6, 7, 8, 9}) return shown()", "0123 1/3 >"},
            {"w.currPage = 1 return shown()", "- 1/3 >"},
            {"w:changePage(5) return shown()", "89 3/3 <"},
            {"w:changePage(0) return shown()", "0123 1/3 >"},
            {"w:setDataProviderLua1({1, 2, 3, 4, 5, 6, 7, more = 8}, 2) return shown()", "5678 2/2 <"},
            {"w.size = 100 return w:getDataByPage(2).Count", "0"},
            {"w:setDataProviderLua({}) return shown()", "- 0/0 <"},
            {"w.size = 0 w:setDataProviderLua({1}) return shown() .. tostring(w:getDataByPage(1))", "- 0/0 <nil"}});
}

TEST_F(SmallWidgetsTest, WhatAListenerPutsIntoItsOwnWidgetStays) {
    // Each row names a cause that raises the event and a refill that the listener does inside it.
    // The widget is still in the middle of its own change at that moment, and what it does after
    // the listener returns must not overwrite the refill.
    const struct {
        std::string page, widget, event, cause, refill, result;
    } cases[] = {{"bars", "'progress', 'DorvoProgressBar'", "onChangeEvent", "w:tweenToVal(90, 0.3)", "w.value = 7",
                  "w.value == 7"},
                 {"bars", "'progress', 'DorvoProgressBar'", "onCompleteEvent", "w:tweenToVal(90, 0.1)",
                  "w:tweenToVal(7, 0.2)", "w.value == 7"},
                 {"bars", "'pages', 'DorvoPageBar'", "onChangeEvent", "w:setDataProviderLua({1})",
                  "w:setDataProviderLua1({1, 2, 3, 4}, 2)", "get('pages/page', 'Text').text == '2/2'"},
                 {"choices", "'season', 'DorvoComboBox'", "onChangeEvent",
                  "w:setDataProviderLua('a|b|c') w.selectedIndex = 3", "w:setDataProviderLua('z')", "w.value == 'z'"},
                 {"images", "'cat', 'DorvoImage'", "onCompleteEvent", "w.source = 'dressup/cat'",
                  "w.source = 'dressup/card'", "w:getTexture().width == 48"},
                 {"images", "'cat', 'DorvoImage'", "onCompleteEvent", "w.source = 'dressup/cat'", "w:unLoad()",
                  "w:getTexture() == nil"}};
    for (auto& one : cases) {
        copy(one.page);
        // A refill can raise the same event again. `done` is set before it runs, so the listener
        // acts once and doesn't call itself without end.
        ASSERT_EQ(lua("done, w = false, get(" + one.widget + ") w:addEventListener('" + one.event +
                      "', function() if done then return end done = true " + one.refill + " end) " + one.cause),
                  "");
        auto holds = [&] { return lua("return done and " + one.result) == "True"; };
        EXPECT_TRUE(testing::framesUntil(holds, 30)) << one.refill;
        // The extra frames give a leftover tween or load time to finish, which would show if it
        // still wrote to the widget.
        frames(15);
        EXPECT_TRUE(holds()) << one.refill;
    }
}

TEST_F(SmallWidgetsTest, ARadarRedrawsAndItsDotsFollow) {
    Ref<SceneObject> object = SceneObject::makeRect("radar", canvas->rectTransform());
    object->rectTransform()->setSizeDelta({200, 100});
    Ref<UIRadar> radar = object->add<UIRadar>();
    give("w", radar);
    // Checks corners both in the mesh and in the dots, which are the radar's children. The mesh
    // has two runs of sides + 1 quads with 4 vertices each, and the corners are read from the
    // second run: with 3 sides, corner 0 is vertex 4 * 4 + 1 = 17. The last quad closes the ring,
    // so index 6 of a hexagon is corner 0 again, hence the remainder for the dot.
    auto expectCorners = [&](std::size_t sides, std::vector<std::pair<int, Vector2>> corners) {
        frames(1), radar->rebuild();
        ASSERT_EQ(std::size_t(object->transform().childCount()), sides);
        ASSERT_EQ(radar->mesh().vertices.size(), sides ? 8 * (sides + 1) : 0);
        for (auto [index, place] : corners) {
            const Vector3 drawn = radar->mesh().vertices[4 * (sides + 1 + index) + 1].position;
            EXPECT_LT(glm::distance(Vector2(drawn), place), 0.1f) << index;
            EXPECT_LT(glm::distance(Vector2(object->transform().child(index % sides)->localPosition()), place), 0.1f);
        }
    };
    // Corners run clockwise from the top at a distance of 100. A third of a turn gives (100 sin
    // 120°, 100 cos 120°) = (86.6, -50).
    expectCorners(3, {{0, {0, 100}}, {1, {86.6f, -50}}});
    EXPECT_EQ(lua("w:DrawPolygon(6, 1, 1, 1, 1, 1, 1)"), "");
    expectCorners(6, {{1, {86.6f, 50}}, {3, {0, -100}}});
    EXPECT_EQ(lua("w:DrawPolygon(6, {0.5, 1, 1, 0, 1, 1})"), "");
    // Each value scales its corner's distance: 0.5 puts the first at 50 and 0 puts the fourth in
    // the middle.
    expectCorners(6, {{0, {0, 50}}, {3, {0, 0}}, {6, {0, 50}}});
    // These requests are ignored without an error: a number of sides that doesn't match the
    // values, a negative one and a huge one. The hexagon from before stays.
    EXPECT_EQ(lua("w:DrawPolygon(4, 1, 1, 1, 1, 1, 1) w:DrawPolygon(3, {1}) w:DrawPolygon(-1, {}) w.sides = 2^30"), "");
    expectCorners(6, {{0, {0, 50}}});
    // The copy brings the six dots along as children. It has to take these as its own instead of
    // adding six more, and the change to the first radar must not reach it.
    Ref<SceneObject> twin = object->copy(canvas->rectTransform());
    EXPECT_EQ(lua("w.sides, w.outLineThickness = 4, 150"), "");
    expectCorners(4, {{1, {100, 0}}});
    // The thickness of 150 is clamped to 100.
    EXPECT_EQ(radar->outLineThickness, 100);
    EXPECT_EQ(twin->transform().childCount(), 6);
    lua("w.sides = 0");
    expectCorners(0, {});
}

TEST_F(SmallWidgetsTest, ARadarAndItsDotsDrawASpriteWhoseAlphaLiesApart) {
    Ref<UIRadar> radar = SceneObject::makeRect("radar", canvas->rectTransform())->add<UIRadar>();
    radar->dotSprite = Resources::load<Sprite>("gui/skin/button.png");
    radar->dotSprite->setAlphaTexture(create<Texture2D>(2, 2));
    // The sprite and the flag are set before the first frame, and a new radar has three sides, so
    // child 2 is its last dot.
    radar->bTop = true;
    frames(1);
    EXPECT_EQ(radar->material(), Material::alphaSplit());
    EXPECT_EQ(radar->transform().child(2)->sceneObject().get<Image>()->material(), Material::alphaSplit());
}

TEST_F(SmallWidgetsTest, TheMasksHoleFollowsItsTargetAndClosesWhenThatGoes) {
    Ref<SceneObject> target = box("target", {100, 100, 50, 40}, box("holder", {20, 30, 300, 300}));
    Ref<SceneObject> cover = SceneObject::makeRect("mask", canvas->rectTransform());
    cover->rectTransform()->setSizeDelta({640, 1136});
    Ref<HighlightMask> mask = cover->add<HighlightMask>();
    mask->SetTarget(target->rectTransform());
    // The target moves after it was set, so the hole has to be found anew. It now starts at 20 +
    // 100 + 10 = 130 across and 30 + 100 = 130 up. The mask's vertices count from its middle,
    // hence the 320 and 568 taken off below.
    target->transform().setLocalPosition(target->transform().localPosition() + Vector3(10, 0, 0));
    frames(1), mask->rebuild();
    ASSERT_EQ(mask->mesh().indices.size(), 24u);
    EXPECT_LT(glm::distance(mask->mesh().vertices[7].position, Vector3(130 - 320, 130 - 568, 0)), 0.1f);
    // The target hasn't moved since the last rebuild, so the check in the late update must not ask
    // for another one.
    mask->onLateUpdate();
    EXPECT_FALSE(mask->rebuild());
    EXPECT_EQ(EventSystem::objectAt({135, 135}), target);
    // 125 was inside the hole before the target moved by 10. Now the mask covers it and takes the
    // touch.
    EXPECT_EQ(EventSystem::objectAt({125, 135}), cover);
    target->destroyNow();
    frames(1), mask->rebuild();
    // Without a target the mask is one plain rectangle again, and touches no longer get through.
    EXPECT_EQ(mask->mesh().vertices.size(), 4u);
    EXPECT_EQ(EventSystem::objectAt({135, 135}), cover);
}

TEST_F(SmallWidgetsTest, AStickThatIsHiddenUnderTheFingerIsLetGo) {
    Ref<SceneObject> stick = box("stick", {0, 0, 200, 200});
    Ref<FixedJoystickHandler> handler = stick->add<FixedJoystickHandler>();
    std::string heard;
    for (const char* name : {DorvoEventEnum::Joystick_OnBeginDrag, DorvoEventEnum::Joystick_OnEndDrag})
        DorvoCore::game->addEventListener(name, [&](DorvoEvent& event) { heard += event.name + " "; }, "test");
    drag({100, 100}, {150, 150});
    // Hiding must end the drag by itself, since the stick is gone when the finger lifts. The
    // release afterwards must not tell the end a second time.
    stick->setActive(false);
    frames(1);
    EXPECT_EQ(heard, "Joystick_OnBeginDrag Joystick_OnEndDrag ");
    release({150, 150});
    EXPECT_EQ(heard, "Joystick_OnBeginDrag Joystick_OnEndDrag ");
}

TEST_F(SmallWidgetsTest, AJoystickMovesItsTargetAtOneSpeedUntilTheEnd) {
    Ref<SceneObject> hero = SceneObject::make("hero");
    Ref<Joystick> stick = SceneObject::make("stick")->add<Joystick>();
    stick->target = hero->add<Animator>();
    stick->parameters->moving = "runs", stick->parameters->horizotal = "x", stick->parameters->vertical = "y";
    // Beginning twice must not double the speed, which would bring the target to about 5 instead
    // of 2.5.
    stick->BeginMove(), stick->BeginMove();
    stick->UpdateDirection({1, -2, 0});
    frames(30);
    EXPECT_TRUE(stick->target->flag("runs"));
    stick->EndMove();
    // At 2.5 in 30 frames, ten more would add about 0.8, so the check on x also shows that the
    // movement has stopped.
    frames(10);
    EXPECT_NEAR(hero->transform().position().x, 2.5, 0.1);
    EXPECT_EQ(stick->target->number("y"), -2);
    EXPECT_FALSE(stick->target->flag("runs"));
}

/// Authors fill a first row and copy it for the others.
TEST_F(SmallWidgetsTest, ACopyLooksAsTheFirstDidAndIsChangedBackAsThatWouldBe) {
    auto look = [](const SceneObject& object) {
        const Image& image = *object.get<Image>();
        return std::tuple(image.material(), image.sprite(), object.getBelow<Text>(true).front()->color(),
                          object.transform().localPosition(), object.transform().localScale());
    };
    const struct {
        std::string widget, change, back;
    } cases[] = {{"DorvoButton", "setEnabled(false)", "setEnabled(true)"},
                 {"DorvoButton", "toGray(true)", "toGray(false)"},
                 {"DorvoButton", "setSelected(true)", "setSelected(false)"},
                 {"DorvoImage", "toGray(true)", "toGray(false)"},
                 {"DorvoTabbarBtn", "toGray(true)", "toGray(false)"},
                 {"DorvoTabbarBtn", "setSelected(true)", "setSelected(false)"},
                 {"DorvoItemRender", "hide()", "show()"},
                 {"DorvoPopupCell", "hide()", "show()"},
                 {"DorvoPopupwin", "hide()", "show()"}};
    for (const auto& [widget, change, back] : cases) {
        SCOPED_TRACE(widget + " " + change);
        Ref<SceneObject> window = box("window", {0, 0, 300, 300}), first = button(widget, window);
        auto call = [&](const SceneObject& object, const std::string& operation) {
            give("w", object.get(ClassRegistry::require(widget)));
            EXPECT_EQ(lua("w:" + operation), "");
        };
        // An item counts as never shown until this call, and hiding it before that would change
        // nothing.
        if (widget == "DorvoItemRender") call(*first, "show()");
        const auto before = look(*first);
        call(*first, change);
        frames(2);
        const auto changed = look(*first);
        // If the change had no visible effect, the comparisons with the copy below would prove
        // nothing.
        EXPECT_NE(changed, before);

        // The copy is copied again before it has had a frame, so the state must survive even when
        // the widget in between never ran. The first window is then destroyed, so that the copy
        // can't lean on it for its way back.
        Ref<SceneObject> copies = window->copy(canvas->rectTransform())->copy(canvas->rectTransform());
        Ref<SceneObject> copy = copies->transform().find("first")->owner();
        window->destroyNow();
        frames(2);
        EXPECT_EQ(look(*copy), changed);
        call(*copy, back);
        EXPECT_EQ(look(*copy), before);
    }
}

TEST_F(SmallWidgetsTest, ACopyKeepsWhatItWasGivenInPlaceOfTheFirstOnesLook) {
    // These are the tails of Lua statements. Put after `first` or `copy` they assign the globals
    // given below, and with `==` in place of `=` they test the same property.
    const std::string sprite = ":GetComponent('Image').sprite = sprite",
                      material = ":GetComponent('Image').material = material",
                      color = ".transform:Find('Label'):GetComponent('Text').color = color";
    // A separate copy of the plain material, so that the last comparison can tell it from one the
    // widget puts back itself.
    const Ref<Material> paint = create<Material>(*Material::plain());
    paint->setName("paint");
    give("sprite", create<Sprite>()), give("material", paint), give("color", Color{1, 0, 0, 1});
    const struct {
        std::string widget, operation, gift;
    } cases[] = {{"DorvoButton", "setSelected", sprite},   {"DorvoTabbarBtn", "setSelected", sprite},
                 {"DorvoTabbarBtn", "setSelected", color}, {"DorvoButton", "toGray", material},
                 {"DorvoTabbarBtn", "toGray", material},   {"DorvoImage", "toGray", material}};
    for (const auto& [widget, operation, gift] : cases) {
        for (std::string time : {"before it was copied", "before its first frame", "later"}) {
            if (gift == material && time == "later") continue;  // the first one would lose it too
            SCOPED_TRACE(widget + gift + " " + time);
            give("first", button(widget));
            lua("w:" + operation + "(true)");
            if (time == "before it was copied") lua("first" + gift);
            lua("copy = SceneObject.Instantiate(SceneObject.Instantiate(first, first.transform.parent))");
            if (time == "later") frames(2);
            if (time != "before it was copied") lua("copy" + gift);
            // Switching back normally restores the look from before the change. What was replaced
            // in the meantime must be left alone.
            EXPECT_EQ(lua("copy:GetComponent('" + widget + "'):" + operation + "(false)"), "");
            EXPECT_EQ(lua("return tostring(copy" + text::replace(gift, " = ", " == ") + ")"), "true");
        }
    }
}

/// A hidden first row serves as the template of the others. Put into view, a copy is as new.
TEST_F(SmallWidgetsTest, ACopyOfWhatIsHiddenShowsWhereItWasPut) {
    // The flag is static, so it is set here instead of relying on what ran before.
    DorvoComponent::flag1 = true;
    for (std::string widget : {"DorvoItemRender", "DorvoPopupCell", "DorvoPopupwin", "DorvoVBoxScroll"}) {
        SCOPED_TRACE(widget);
        Ref<SceneObject> first = box("first", {10, 20, 50, 50});
        const Vector3 home = first->transform().localPosition(), far(1002);
        give("row", first->add(ClassRegistry::require(widget)));
        EXPECT_EQ(lua("row:show() row:hide()"), "");
        for (std::string put : {"left", "in its parent", "in view", "hidden, then in view"}) {
            SCOPED_TRACE(put);
            Ref<SceneObject> copy = first->copy(canvas->rectTransform());
            const Ref<RectTransform> place = copy->rectTransform();
            give("row", copy->get(ClassRegistry::require(widget)));
            EXPECT_EQ(lua(put.starts_with("hidden") ? "row:hide()" : ""), "");
            // This sets only x and y and leaves the depth at 1002, so the copy still counts as
            // hidden.
            if (put == "in its parent") place->setAnchoredPosition({7, 8});  // as a layout does
            if (put.ends_with("in view")) place->setLocalPosition({7, 8, 0});
            // Where the copy has to appear once shown. A copy that was left alone goes back to the
            // first one's home; a moved one keeps its new x and y, with depth 0. It is read now
            // because `hide()` below moves the copy away.
            const Vector3 there = put == "left" ? home : Vector3(Vector2(place->localPosition()), 0);
            if (put.ends_with("in view")) {
                // The first one was hidden with alpha 0, and a copy put into view must not inherit
                // that.
                EXPECT_EQ(copy->get<Image>()->canvasRenderer().alpha(), 1);
                const bool isItem = widget == "DorvoItemRender";  // these count as never shown until a list shows them
                EXPECT_EQ(lua("return row:isShow()"), isItem ? "False" : "True");
                EXPECT_EQ(lua("row:hide()"), "");
                EXPECT_EQ(place->localPosition(), isItem ? there : far);
            }
            EXPECT_EQ(lua("local was = row:isShow() row:show() return was ~= row:isShow()"), "True");
            EXPECT_EQ(place->localPosition(), there);
            // A second round shows that the place was remembered anew and not lost with the first
            // showing.
            EXPECT_EQ(lua("row:hide() row:show()"), "");
            EXPECT_EQ(place->localPosition(), there);
        }
    }
}

TEST_F(SmallWidgetsTest, AHiddenCopyOfWhatIsHiddenStaysAwayBelowAnotherParent) {
    Ref<SceneObject> first = box("first", {10, 20, 50, 50}), other = box("other", {30, 40, 50, 50});
    first->add<DorvoPopupCell>()->hide();
    Ref<DorvoPopupCell> copy = first->copy(canvas->rectTransform())->get<DorvoPopupCell>();
    copy->transform().setLocalPosition({7, 8, 1002});  // as a layout does; a smaller parent brings this into view
    // The copy is hidden already, but its place was changed. Hiding again sends it away and takes
    // (7, 8) as the place to come back to.
    copy->hide();
    EXPECT_EQ(copy->getLocalPosition(), Vector3(1002));
    copy->transform().setParent(Ref<Transform>(&other->transform()), true);
    // The place within the new parent may differ from the far one, and that alone must not make
    // the cell count as shown.
    EXPECT_FALSE(copy->isShow());
    copy->show();
    EXPECT_EQ(copy->getLocalPosition(), Vector3(7, 8, 0));
}

TEST_F(SmallWidgetsTest, ACellHidesFarAwayAndComesBack) {
    DorvoComponent::flag1 = true;
    Ref<SceneObject> object = box("cell", {10, 20, 50, 50});
    Ref<DorvoPopupCell> cell = object->add<DorvoPopupCell>();
    const Vector3 home = cell->getLocalPosition();
    auto alpha = [&] { return object->get<Image>()->canvasRenderer().alpha(); };
    cell->show();
    EXPECT_EQ(cell->getLocalPosition(), home);
    // The second call must not remember the far place as home, or showing the cell would leave it
    // out there.
    cell->hide(), cell->hide();
    EXPECT_EQ(cell->getLocalPosition(), Vector3(1002));
    EXPECT_TRUE(object->isActive() && !cell->isShow() && alpha() == 0);
    cell->show();
    EXPECT_TRUE(cell->isShow() && alpha() == 1);
    // With this set, hiding leaves the cell in its place and makes the object inactive instead,
    // which is checked two frames later.
    cell->visibleChangeNoMove = true;
    cell->hide();
    frames(2);
    EXPECT_FALSE(object->isActive());
    EXPECT_EQ(cell->getLocalPosition(), home);
}

}  // namespace
}  // namespace dorvo
