/*
 * Drives a DorvoButton with simulated touches and Lua calls, and checks what it does to the Image,
 * Button and scale of the object it sits on. The fixture puts the three components on one object
 * of 200 by 100 and gives the widget to Lua as `b`. Events reach the tests through the Lua
 * function note, which appends their names to `log`, and heard() reads that text. Touches follow a
 * settle() and go to `on`, the middle of the object, or to `off`, outside it.
 */
#include "app/GameMain.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "engine/assets/Resources.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "support/Frames.h"
#include "support/UiTest.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/widgets/DorvoButton.h"

namespace dorvo {
namespace {

class ButtonTest : public testing::UiTest {
protected:
    ButtonTest() {
        // The label covers part of the button, so it must not catch the touches meant for the
        // image below it.
        SceneObject::makeRect("Label", object->rectTransform())->add<Text>()->setHitTarget(false);
        give("b", widget);
        lua("log = '' function note(event) log = log .. event.name .. ' ' end");
    }
    // Reading empties the log, so a second call returns what came since the first.
    std::string heard() { return lua("local all = log log = '' return all"); }
    float scale() const { return object->transform().localScale().x; }

    const Vector2 on{100, 50}, off{500, 500};
    Ref<SceneObject> object = box("button", {0, 0, 200, 100});
    Ref<Image> image{object->get<Image>()};
    Ref<Button> button = object->add<Button>();
    Ref<DorvoButton> widget = object->add<DorvoButton>();
    Ref<Sprite> pink = Resources::load<Sprite>("gui/skin/button.png");
    Ref<Sprite> plain = Resources::load<Sprite>("gui/skin/button_plain.png");
};

TEST_F(ButtonTest, ItShrinksUnderTheFingerAndRepeatsFromTheTenthFrame) {
    // Neither the image nor the label takes touches now, so the press below lands because using
    // the widget makes the image a target again.
    image->setHitTarget(false);
    lua("b.continueMouseDownBool = true b:addEventListener('onClickEvent', note)");
    lua("held = 0 b:addEventListener('continueMouseDownEvent', function() held = held + 1 end)");
    settle(), press(on);
    EXPECT_FLOAT_EQ(scale(), 0.9f);
    // Ten frames of holding give no repeat and three more give one each, so `held` is 3; the five
    // frames after the release add nothing.
    frames(10);
    EXPECT_EQ(lua("return held"), "0");
    frames(3);
    release(on);
    frames(5);
    EXPECT_EQ(lua("return held"), "3");
    EXPECT_EQ(heard(), "onClickEvent ");
    EXPECT_EQ(scale(), 1);

    // Leaving the button ends the hold: it grows back at once, fifteen frames add no repeat, and
    // the release outside is no click.
    settle(), press(on), moveTo(off), frames(15);
    EXPECT_EQ(scale(), 1);
    release(off);
    EXPECT_EQ(lua("return held") + heard(), "3");

    settle(), press(on);
    object->setActive(false);
    release(on), frames(15);
    EXPECT_EQ(lua("return held"), "3") << "it was hidden under the finger";
    EXPECT_EQ(scale(), 1);
}

TEST_F(ButtonTest, OneThatIsTappedWhileItPulsesKeepsItsSize) {
    lua("b:addEventListener('onClickEvent', note)"), settle();
    lua(R"(pulse = DorvoAnimTweenShake.New(b.sceneObject, 3)
           pulse.toPoss, pulse.shakeType, pulse.vibrato = '0.3,0.3,0', 1, 3
           pulse.randomness = 1
           pulse:play())");
    for (int before : {1, 2, 3}) {
        // The tap starts one, two and then three frames further on, so that the shrinking meets
        // the pulse at different sizes.
        frames(before), press(on), frames(2), release(on);
        EXPECT_TRUE(moves(3)) << "it pulses on";
    }
    frames(90);
    EXPECT_EQ(scale(), 1);
    // Twelve characters are the length of the name, so this asks for at least one click and leaves
    // open how many came.
    EXPECT_EQ(heard().substr(0, 12), "onClickEvent");
}

TEST_F(ButtonTest, DisabledItIsGrayAndDeafAndDoesNotStaySmall) {
    Ref<Material> usual = image->material();
    lua("b:addEventListener('onClickEvent', note)");
    settle(), press(on);
    // It is disabled with the finger still down, so the release has to restore the scale without
    // counting as a click.
    lua("b:setEnabled(false)");
    release(on);
    EXPECT_EQ(scale(), 1);
    click(on);
    EXPECT_EQ(image->material(), DorvoComponent::grayMaterial(false));
    EXPECT_EQ(lua("return tostring(b:isEnable())") + heard(), "false");
    lua("b:setEnabled(true)");
    click(on);
    EXPECT_EQ(image->material(), usual);
    EXPECT_EQ(heard(), "onClickEvent ");
}

TEST_F(ButtonTest, UntilItIsUsedItLeavesTouchesToWhatItLiesOn) {
    image->setHitTarget(false);
    button->setInteractable(false);
    const Ref<Material> usual = image->material();
    settle();
    EXPECT_FALSE(image->isHitTarget());
    EXPECT_EQ(image->material(), usual);
    // This is the first use of the widget, and with it the Button's state takes effect: it was not
    // interactable, so the image turns gray.
    lua("b:stopFrame()");
    EXPECT_EQ(image->material(), DorvoComponent::grayMaterial(false));
}

TEST_F(ButtonTest, TheTutorialLeavesADisabledOneGray) {
    lua("b:setTransition(2) b:setEnabled(false)");
    for (const char* step : {"b:saveState()", "b:recoverState()"}) {
        lua(step);
        EXPECT_EQ(image->material(), DorvoComponent::grayMaterial(false)) << step;
    }
}

TEST_F(ButtonTest, ItMayBeDisposedInsideItsOwnEvents) {
    lua("b.continueMouseDownBool = true b:addEventListener('onMouseDownEvent', function() b:Dispose() end)");
    // Fifteen frames are long enough for repeats to have begun, had the hold outlived the object.
    settle(), press(on), frames(15), release(on);
    EXPECT_FALSE(object);
}

TEST_F(ButtonTest, SelectionAndTheTutorialGiveBackWhatWasThere) {
    object->setActive(false);
    give("pink", pink), give("plain", plain);
    // The pressed sprite reads back empty here, and it is kept once setTransition(2) has been
    // called below.
    EXPECT_EQ(lua("b.label = '好' b.normalSprite = plain b.pressedSprite = pink return b.pressedSprite"), "");
    EXPECT_EQ(object->getBelow<Text>(true).front()->text(), "好");
    // Selecting twice must not take the pressed sprite for the normal one, or deselecting would
    // bring back pink instead of plain.
    lua("b:setTransition(2) b:setTransition(7) b.pressedSprite = pink b:setSelected(true) b:setSelected(true)");
    EXPECT_EQ(image->sprite(), pink);
    // The first saveState() replaces the pressed sprite with the normal one. If the second stored
    // that, recoverState() would return plain where pink is expected.
    lua("b:setSelected(false) b:saveState() b:saveState()");
    EXPECT_EQ(image->sprite(), plain);
    EXPECT_EQ(button->spriteState().pressed, plain);
    lua("b:recoverState() b:setTransition(1) b:addEventListener('onClickEvent', note)");
    EXPECT_EQ(button->spriteState().pressed, pink);

    object->setActive(true);
    const ColorBlock colors = button->colors();
    give("main", GameMain::Instance());
    EXPECT_EQ(lua("main:saveButtonState()"), "");
    settle(), press(on);
    EXPECT_EQ(scale(), 1);
    EXPECT_EQ(button->colors().pressed, colors.normal);
    const Ref<Transform> parent = object->transform().parent();
    // Both copies are made while the colors are flattened, so they start with the replaced ones
    // and not with those of the original.
    const Ref<Button> copy(object->copy(parent)->get<Button>()), other(object->copy(parent)->get<Button>());
    const ColorBlock own{.pressed = {1, 0, 0, 1}};
    // Colors set after the copying belong to this button, and the recovery has to leave them
    // alone.
    other->setColors(own);
    for (const Ref<Button>& one : {copy, other}) one->sceneObject().get<DorvoButton>()->forceInit();
    EXPECT_EQ(copy->colors().pressed, colors.normal);
    EXPECT_EQ(lua("main:recoverButtonState()"), "");
    EXPECT_EQ(button->colors(), colors);
    EXPECT_EQ(copy->colors(), colors);
    EXPECT_EQ(other->colors(), own) << "it was given others";
}

TEST_F(ButtonTest, ASourceNamesASpriteOfAnAtlas) {
    Ref<UIAtlas> atlas = box("atlas", {0, 0, 0, 0})->add<UIAtlas>();
    atlas->setSprites({pink, plain});
    DorvoThemeManager::putAtlas2("skin", atlas->owner());
    DorvoVer::res_v = "cn/";
    lua("b:addEventListener('onCompleteEvent', note) b.alpha = 0.5 b.source = 'gui/skin'");
    EXPECT_EQ(image->sprite(), pink);
    EXPECT_EQ(image->color().a, 1);
    // The getter returns the path with the "cn/" prefix, so assigning it back must not add the
    // prefix twice. Together with the first source that makes three assignments and three complete
    // events, the repeated one included.
    EXPECT_EQ(lua("b.source = 'gui/skin." + plain->name() + "' b.source = b.source return b.source"),
              "cn/gui/skin." + plain->name());
    EXPECT_EQ(image->sprite(), plain);
    EXPECT_EQ(heard(), "onCompleteEvent onCompleteEvent onCompleteEvent ");

    // The atlas is there but has no such sprite: the image keeps the old one, no event comes and
    // the source is empty again.
    lua("b.source = 'gui/skin.lost'");
    EXPECT_EQ(image->sprite(), plain);
    EXPECT_EQ(heard() + lua("return tostring(b.source)"), "nil") << "so it can be asked for again";
}

TEST_F(ButtonTest, ASourceThatNeverShowedIsTriedAgainAndNotCalledComplete) {
    lua("b:addEventListener('onCompleteEvent', note) b.source = 'samples/lostatlas.star'");
    EXPECT_TRUE(testing::framesUntil([&] { return !widget->source(); }, 30));

    // What is loaded for a scene that has gone is dropped, and the loader says nothing.
    lua("b.loadBindScene = 'gone' b.source = 'samples/widgets/iconsatlas.star'");
    // A dropped load sends no event to wait for, so the loader's own end is watched instead.
    ASSERT_TRUE(testing::framesUntil([&] { return lua("return b.atlasloader.isDispose") == "True"; }, 30));
    EXPECT_EQ(heard(), "");
    lua("b.loadBindScene = '' b.source = 'samples/widgets/iconsatlas.star'");
    // heard() empties the log on each poll, so the event that ends the wait is used up here.
    ASSERT_TRUE(testing::framesUntil([&] { return !heard().empty(); }, 30));
    ASSERT_TRUE(image->sprite());
    EXPECT_EQ(image->sprite()->name(), "star");
}

}  // namespace
}  // namespace dorvo
