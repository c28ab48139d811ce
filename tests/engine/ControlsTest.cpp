/*
 * Works the controls with simulated touches, keys and direct calls, then compares their state and
 * the events they raised. Listeners made by note() write to one log, and happened() hands it over
 * and empties it, so a check covers what came since the last one. The order of events is part of
 * what is compared. The tests of text fields share a fixture that adds one field with its text and
 * its hint, and helpers that run the frames in which typed input arrives.
 */
#include "engine/input/Input.h"
#include "engine/input/TouchKeyboard.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/platform/Application.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Dropdown.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "engine/ui/controls/ToggleGroup.h"
#include "engine/ui/events/EventSystem.h"
#include "support/TouchScreen.h"

namespace dorvo {
namespace {

class ControlsTest : public testing::TouchScreen {
protected:
    // Writes the name alone for an event without a value, as in "click; ", and otherwise the value
    // after it, as in "at 2.5; ". The listener holds a pointer to the fixture, which must outlive
    // the controls.
    ControlEvent::Listener note(const std::string& name) {
        return
            [this, name](const Value& value) { heard += name + (value.isNone() ? "" : " " + value.toText()) + "; "; };
    }
    // Empties the log as it returns it, so a call whose result is dropped just forgets what came
    // before.
    std::string happened() { return std::exchange(heard, {}); }
    Ref<Text> label(const Ref<SceneObject>& parent, Vector2 size) {
        Ref<SceneObject> object = SceneObject::makeRect("Label", Ref<Transform>(&parent->transform()));
        object->rectTransform()->setSizeDelta(size);
        return object->add<Text>();
    }
    std::string heard;
};

TEST_F(ControlsTest, AButtonShowsItsState) {
    Ref<SceneObject> object = box("button", {0, 0, 100, 50});
    Ref<Button> button = object->add<Button>();
    button->onClick().add(note("click"));
    CanvasRenderer& renderer = button->image()->canvasRenderer();
    ColorBlock colors;
    colors.pressed = {1, 0, 0, 1};
    colors.disabled = {0, 0, 0, 0.5f};
    button->setColors(colors);

    press({50, 20});
    // The tint is read after a few frames, which leave it time to arrive at the new color.
    frames(5);
    EXPECT_EQ(renderer.tint(), colors.pressed);
    release({50, 20});
    frames(5);
    EXPECT_EQ(renderer.tint(), colors.normal);
    EXPECT_EQ(happened(), "click; ");

    Ref<Sprite> down = create<Sprite>(), off = create<Sprite>();
    button->setTransition(Selectable::Transition::spriteSwap);
    // The second sprite is for pressed and the third for disabled. The first is left null.
    button->setSpriteState({nullptr, down, off});
    press({50, 20});
    EXPECT_EQ(button->image()->stateSprite(), down);
    moveTo({300, 300});  // slid off
    EXPECT_FALSE(button->image()->stateSprite());
    release({300, 300});
    button->setInteractable(false);
    EXPECT_EQ(button->image()->stateSprite(), off);
    tap({50, 20});
    EXPECT_EQ(happened(), "");
    // Without a transition the sprite for the disabled state must go at once, though the button is
    // still disabled.
    button->setTransition(Selectable::Transition::none);
    EXPECT_FALSE(button->image()->stateSprite());
}

TEST_F(ControlsTest, OneOfAGroupIsOn) {
    Ref<ToggleGroup> group = canvas->add<ToggleGroup>();
    std::vector<Ref<Toggle>> toggles;
    for (int i = 0; i < 2; ++i) {
        toggles.push_back(box("toggle", {i * 100.0f, 0, 100, 100})->add<Toggle>());
        toggles[i]->setGroup(group);
        toggles[i]->onValueChanged().add(note(std::to_string(i)));
    }
    tap({50, 50});
    tap({150, 50});
    // The toggle that gives way reports before the one that was chosen, so a listener to the
    // second finds the first already off.
    EXPECT_EQ(happened(), "0 True; 0 False; 1 True; ");
    tap({150, 50});  // the last one stays on under the finger
    EXPECT_EQ(happened(), "");
    toggles[1]->setOnQuietly(false);  // but not for code
    EXPECT_FALSE(toggles[0]->isOn() || toggles[1]->isOn());
    EXPECT_EQ(happened(), "");
    group->allowsOff = true;
    tap({50, 50});
    tap({50, 50});
    EXPECT_EQ(happened(), "0 True; 0 False; ");
}

TEST_F(ControlsTest, ASliderFollowsTheFinger) {
    Ref<SceneObject> track = box("slider", {100, 100, 200, 20});
    Ref<Slider> slider = track->add<Slider>();
    Ref<RectTransform> fill = box("fill", {0, 0, 0, 20}, track)->rectTransform();
    slider->setFill(fill);
    slider->setMaximum(10);
    slider->onValueChanged().add(note("at"));
    // The track starts at x = 100 and is 200 wide, so 150 is a quarter of the way: 2.5 of 10. At
    // 154 it is 54 / 200, which gives 2.7 and a fill 54 wide.
    press({150, 110});
    moveTo({154, 110});
    EXPECT_EQ(happened(), "at 2.5; at 2.7; ");
    EXPECT_FLOAT_EQ(fill->rect().width, 54);
    // Far beyond the end the finger still holds the slider, and the value stays within the
    // maximum.
    moveTo({900, 110});
    EXPECT_EQ(slider->value(), 10);
    release({900, 110});
    happened();
    slider->setWhole(true);
    // 3.4 is rounded to 3 and reported. Setting 3 again changes nothing and is silent, and the
    // quiet 4 is silent by request. Lowering the maximum to 2 then forces the value down, which is
    // reported.
    slider->setValue(3.4f);
    slider->setValue(3);
    slider->setValueQuietly(4);
    slider->setMaximum(2);
    EXPECT_EQ(happened(), "at 3; at 2; ");
    slider->setInteractable(false);  // just a bar
    tap({290, 110});
    EXPECT_EQ(slider->value(), 2);
}

// One field from (100, 100) to (300, 140), with a text and a hint of the same size. Both its
// events go to the log, as "is" for a change and "end" for the end of editing.
class InputFieldTest : public ControlsTest {
protected:
    InputFieldTest() {
        Ref<SceneObject> object = box("field", {100, 100, 200, 40});
        field = object->add<InputField>();
        text = label(object, {200, 40});
        hint = label(object, {200, 40});
        field->setTextComponent(text);
        field->setPlaceholder(hint);
        field->onValueChanged().add(note("is"));
        field->onEndEdit().add(note("end"));
    }
    void type(const std::string& typed) {
        Input::type(typed);
        World::frame();
    }
    // Press and release are sent together, and two frames follow so that repeated strikes of the
    // same key stay apart.
    void strike(Key key, int times = 1) {
        while (times-- > 0) Input::keyDown(key), Input::keyUp(key), World::frame(), World::frame();
    }

    Ref<InputField> field;
    Ref<Text> text, hint;
};

TEST_F(InputFieldTest, ATapGivesItTheFocus) {
    Platform::current = Platform::Kind::android;
    // Nothing has the focus yet, so this must neither reach the field nor hide the hint.
    type("unheard");
    EXPECT_TRUE(hint->isEnabled());
    tap({150, 120});
    EXPECT_TRUE(field->isFocused() && TouchKeyboard::isVisible());
    type("ab");
    type("妳");
    EXPECT_EQ(happened(), "is ab; is ab妳; ");
    EXPECT_FALSE(hint->isEnabled());
    EXPECT_EQ(text->text(), "ab妳");
    tap({500, 500});
    EXPECT_EQ(happened(), "end ab妳; ");
    EXPECT_FALSE(field->isFocused() || TouchKeyboard::isVisible());
    tap({150, 120});
    // Editing ends in three ways here: a tap elsewhere, Enter, and switching the object off. Each
    // reports the end, even if the text is the same as before.
    strike(Key::enter);
    EXPECT_EQ(happened(), "end ab妳; ");
    field->focus();
    field->owner()->setActive(false);
    EXPECT_EQ(happened(), "end ab妳; ");
}

TEST_F(InputFieldTest, KeysEdit) {
    field->focus();
    type("one 😀 two");
    // The caret counts in units of UTF-16, not in bytes or characters. Five steps from the start
    // pass the four of "one " and then the emoji, which counts as 2, so the caret is at 6.
    // Backspace takes the whole emoji and leaves the caret between two spaces, and erase takes the
    // one after it.
    strike(Key::home);
    strike(Key::right, 5);
    EXPECT_EQ(field->caret(), 6);  // over both halves at once
    strike(Key::backspace);
    EXPECT_EQ(field->text(), "one  two");
    strike(Key::erase);
    EXPECT_EQ(field->text(), "one two");
    // Shift is held while End is struck, which selects "two" for the cut that follows.
    Input::keyDown(Key::leftShift);
    strike(Key::end);
    Input::keyUp(Key::leftShift);
    // The release of Shift gets a frame of its own before Control goes down.
    World::frame();
    Input::keyDown(Key::leftControl);
    strike(Key('x'));
    EXPECT_EQ(field->text(), "one ");
    EXPECT_EQ(Application::clipboard(), "two");
    type("@");  // some keyboards write with Control
    EXPECT_EQ(field->text(), "one @");
    Input::keyUp(Key::leftControl);
    World::frame();
    strike(Key::backspace);
    field->readOnly = true;
    type("x");
    strike(Key::backspace);
    EXPECT_EQ(field->text(), "one ");
}

TEST_F(InputFieldTest, WhatIsBeingComposedBelongsToIt) {
    field->focus();
    type("ad");
    // Puts the caret between the two letters with nothing selected.
    field->setCaret(1, 1);
    Input::compose("녕");
    World::frame();
    // What is being composed is shown at the caret but is not part of the field's text until it is
    // settled.
    EXPECT_EQ(text->text(), "a녕d");
    EXPECT_EQ(field->text(), "ad");
    // The caret is given in places on the screen, and the field covers x from 100 to 300 and y
    // from 100 to 140.
    EXPECT_GT(Input::caret.x, 100);
    EXPECT_LT(Input::caret.top(), 141);
    happened();
    // Switching the field off in the middle of composing keeps what was composed: the change is
    // reported first, then the end with the full text.
    field->owner()->setActive(false);
    EXPECT_EQ(happened(), "is a녕d; end a녕d; ");
    EXPECT_EQ(Input::composition(), "");
}

TEST_F(InputFieldTest, AListenerMayWriteAgain) {
    // setText raises the same event again from within the listener. This comes to rest because the
    // second call sets the text that is already there, which raises nothing.
    field->onValueChanged().add([this](const Value&) {
        std::string clean = field->text();
        std::erase(clean, '!');
        field->setText(clean);
    });
    field->focus();
    type("ad");
    strike(Key::left);
    type("b!c");
    EXPECT_EQ(field->text(), "abcd");
    // The caret was at 4, after "ab!c". Taking out the mark before it must move it back by one, so
    // that it stays behind the c.
    EXPECT_EQ(field->caret(), 3);
    EXPECT_EQ(happened(), "is ad; is ab!cd; is abcd; ");
}

TEST_F(InputFieldTest, ItTakesWhatItIsFor) {
    using C = InputField::Content;
    // The limit counts units of UTF-16, and 0 means none. With 3, "a" and the emoji fill it; with
    // 2 the emoji no longer fits and is dropped whole, while "b" still fits. Numbers take a minus
    // at the front only and a single point, so "-1-2.x3" becomes "-123". An address keeps its
    // first @, and the é shows that alphanumeric means plain Latin letters.
    struct {
        C content;
        int limit;
        const char *typed, *text;
    } cases[] = {
        {C::standard, 3, "a😀b", "a😀"},
        {C::standard, 2, "a😀b", "ab"},
        {C::standard, 0, "a\nb", "ab"},
        {C::integerNumber, 0, "-1-2.x3", "-123"},
        {C::decimalNumber, 0, "1.2.3", "1.23"},
        {C::alphanumeric, 0, "a_1é", "a1"},
        {C::emailAddress, 0, "a b@c@d.e", "ab@cd.e"},
    };
    field->focus();
    for (auto& one : cases) {
        // The old text is cleared before the kind changes, so each case starts from nothing.
        field->setText("");
        field->setContentType(one.content);
        field->setCharacterLimit(one.limit);
        type(one.typed);
        EXPECT_EQ(field->text(), one.text);
    }
    field->setCharacterLimit(2);
    EXPECT_EQ(field->text(), "ab");
    field->setInputType(InputField::InputType::password);
    EXPECT_EQ(text->text(), "**");
}

TEST_F(InputFieldTest, TheCaretStaysInView) {
    field->focus();
    std::string all = "a text that is far too long for its little place";
    type(all);
    // The text component holds just the part that fits, so with the caret at the end it shows an
    // ending of the whole, and after Home a beginning.
    EXPECT_TRUE(all.ends_with(text->text()));
    EXPECT_LT(text->text().size(), all.size());
    strike(Key::home);
    EXPECT_TRUE(all.starts_with(text->text()));
    EXPECT_LE(text->preferredWidth(), 200);
    // This is just inside the right edge at 300. The view begins at the start of the text, so the
    // caret's place should be near the count of letters shown.
    tap({299, 120});
    int last = static_cast<int>(text->text().size());
    EXPECT_NEAR(field->caret(), last, 1);
    // Without the focus there is no caret to keep in view, and the component gets the whole text
    // back.
    field->unfocus();
    EXPECT_EQ(text->text(), all);

    field->setMultiLine(true);
    field->focus();
    type("\nlast");
    EXPECT_TRUE(text->text().ends_with("last"));
    strike(Key::up);
    // One line up from "last" is within the old text, so the caret must be before its end.
    EXPECT_LT(field->caret(), static_cast<int>(all.size()));
}

TEST_F(ControlsTest, ADropdownOpensAListOfItsOptions) {
    Ref<SceneObject> panel = box("panel", {100, 600, 200, 40});
    panel->add<RectMask>();  // its list reaches beyond
    Ref<SceneObject> object = box("dropdown", {0, 0, 200, 40}, panel);
    Ref<Dropdown> dropdown = object->add<Dropdown>();
    dropdown->setCaption(label(object, {200, 40}));
    dropdown->onValueChanged().add(note("chose"));
    Ref<SceneObject> list = box("template", {0, -100, 200, 100}, object), lines = box("lines", {0, 60, 200, 40}, list);
    Ref<SceneObject> line = box("line", {0, 0, 200, 40}, lines);
    for (const Ref<SceneObject>& hanging : {list, lines}) {
        // A pivot at the top makes both grow downwards. The inset of 40 puts the list right below
        // the dropdown, from y = 600 down to 500, and the single line at its top is the pattern
        // for the options.
        hanging->rectTransform()->setPivot({0, 1});
        hanging->rectTransform()->setInset(RectTransform::Edge::top, hanging == list ? 40 : 0,
                                           hanging == list ? 100 : 40);
    }
    list->add<RectMask>();
    list->add<ScrollRect>()->setContent(lines->rectTransform());
    line->add<Toggle>();
    label(line, {200, 40});
    list->setActive(false);
    dropdown->list = list->rectTransform();

    tap({200, 620});  // nothing to choose from
    EXPECT_FALSE(dropdown->isOpen());
    dropdown->setOptions({"red", "green"});
    EXPECT_EQ(dropdown->caption()->text(), "red");
    tap({200, 620});
    EXPECT_TRUE(dropdown->isOpen());
    // The lines are 40 high from y = 600 down, so the second covers 560 to 520.
    tap({200, 535});  // the second line
    EXPECT_EQ(happened(), "chose 1; ");
    EXPECT_EQ(dropdown->caption()->text(), "green");
    EXPECT_FALSE(dropdown->isOpen());

    Ref<SceneObject> below = box("below", {0, 0, 640, 100});
    below->add<Button>()->onClick().add(note("below"));
    tap({200, 620});
    // The tap that closes the list is used up by it, so the button under the finger hears nothing
    // until the next tap.
    tap({600, 50});  // beside the list
    EXPECT_FALSE(dropdown->isOpen());
    EXPECT_EQ(happened(), "");
    tap({600, 50});
    EXPECT_EQ(happened(), "below; ");
    // With two options the highest value is 1, so 7 must not be kept.
    dropdown->setValue(7);
    EXPECT_EQ(dropdown->value(), 1);
    dropdown->clearOptions();
    EXPECT_EQ(dropdown->value(), 0);
}

TEST_F(ControlsTest, ATabThatIsChosenWhileHiddenIsTheOnlyOne) {
    Ref<SceneObject> window = box("window", {0, 0, 200, 100});
    Ref<ToggleGroup> group = window->add<ToggleGroup>();
    Ref<Toggle> first = box("tab", {}, window)->add<Toggle>(), second = box("tab", {}, window)->add<Toggle>();
    first->setGroup(group), second->setGroup(group);
    first->setOn(true);
    window->setActive(false);
    // The choice is made while the window is inactive. Once it is shown again the group must have
    // one toggle on, and the later choice wins over the one that was on before.
    second->setOn(true);
    window->setActive(true);
    EXPECT_FALSE(first->isOn());
    EXPECT_TRUE(second->isOn());
}

TEST_F(ControlsTest, NothingOfAClosedWindowHoldsItself) {
    Ref<SceneObject> window = box("window", {0, 0, 200, 100});
    Ref<ToggleGroup> group = window->add<ToggleGroup>();
    Ref<Toggle> toggle = box("tab", {}, window)->add<Toggle>();
    toggle->setGroup(group);
    Ref<Text> text = label(window, {10, 10});
    // The text listens to itself, so a listener list that outlived it would keep it alive for
    // good.
    text->listenToDirtyVertices({text.get(), &Text::setNativeSize});
    // The group goes before its toggle, which is then left with a group that no longer exists.
    group->destroyNow();
    window->destroy();
    frames(3);
    // The one reference left is the variable of this test; a higher count means that some part of
    // the window still holds the object.
    EXPECT_EQ(group.behind()->references(), 1);
    EXPECT_EQ(toggle.behind()->references(), 1);
    EXPECT_EQ(text.behind()->references(), 1);
}

TEST_F(ControlsTest, NoControlKeepsWhatIsNoNumber) {
    registerEngineClasses();
    constexpr float none = std::numeric_limits<float>::quiet_NaN();
    // One spoiled value for each kind tried: a number, a pair and a color. Properties of another
    // kind are passed over below.
    const Value spoiled[] = {none, Vector2(none), Color{none, none, none, none}};
    for (const char* name :
         {"Canvas", "CanvasRenderer", "CanvasScaler", "Image", "RawImage", "Text", "Button", "Slider", "Scrollbar",
          "ScrollRect", "Shadow", "LayoutElement", "VerticalLayoutGroup", "GridLayoutGroup"}) {
        Ref<Component> control = box(name, {0, 0, 50, 50})->add(ClassRegistry::require(name));
        for (const Property* field : control->classInfo().savedProperties())
            for (const Value& value : spoiled) {
                auto read = [&] { return ClassInfo::get(*control, field->name); };
                if (read().kind() != value.kind()) continue;
                // A control may throw or ignore the value. Either will do, as long as the property
                // reads as finite afterwards.
                try {
                    ClassInfo::set(*control, field->name, value);
                } catch (const ArgumentError&) {  // as good as passing it over
                }
                EXPECT_TRUE(value.isNumber() ? isFinite(read().single()) : isFinite(read().vector4()))
                    << name << "." << field->name;
            }
    }
    Ref<ScrollRect> list = box("list", {0, 0, 50, 50})->add<ScrollRect>();
    // The rows are twice as high as the list, so there is room to scroll and a bad position would
    // show.
    list->setContent(box("rows", {0, 0, 50, 100}, list->owner())->rectTransform());
    list->setNormalizedPosition(1, none);
    EXPECT_THROW(list->setVelocity(Vector2(none)), ArgumentError);
    frames(2);
    EXPECT_EQ(list->content()->anchoredPosition(), Vector2(0));
}

TEST_F(InputFieldTest, OneFieldAtMostHasTheFocus) {
    Platform::current = Platform::Kind::android;
    Ref<InputField> other = box("other", {})->add<InputField>();
    // Focusing the other field ends this one, and its listener takes the focus back in the middle
    // of the change. The other must then give up instead of finishing its own turn.
    field->onEndEdit().add([&](const Value&) { field->focus(); });  // insists on a better answer
    field->focus();
    other->focus();
    EXPECT_TRUE(field->isFocused());
    EXPECT_FALSE(other->isFocused());

    field->onEndEdit().clear();
    // Now the listener switches off the very field that is about to get the focus, so neither may
    // end up with it and the keyboard must close.
    field->onEndEdit().add([&](const Value&) { other->owner()->setActive(false); });
    other->focus();
    EXPECT_FALSE(field->isFocused() || other->isFocused() || TouchKeyboard::isVisible());
}

TEST_F(InputFieldTest, NothingIsTypedBeforeAMinus) {
    for (auto content : {InputField::Content::integerNumber, InputField::Content::decimalNumber}) {
        field->setContentType(content);
        field->setText("-5");
        field->focus();
        strike(Key::home);
        // With the caret before the minus, "1." would give "1.-5", which is no number, so both
        // characters are refused.
        type("1.");
        EXPECT_EQ(field->text(), "-5");
    }
}

TEST_F(InputFieldTest, AFingerBeyondTheEdgeDrawsInWhatIsHidden) {
    std::string all = "a text that is far too long for its little place, and then goes on for two more lines of it";
    for (bool multiLine : {false, true}) {
        field->setMultiLine(multiLine);
        field->setText(all);
        // Leaving and entering again puts the caret at the end, so the beginning is out of view
        // when the drag starts.
        field->unfocus();
        field->focus();
        ASSERT_FALSE(all.starts_with(text->text()));
        // The finger stays down outside the field: left of x = 100 for a single line, above y =
        // 140 for several. The frames that follow keep drawing the text in, though the finger no
        // longer moves.
        drag({200, 120}, multiLine ? Vector2(200, 160) : Vector2(80, 120));
        frames(100);
        EXPECT_EQ(field->caret(), 0);
        EXPECT_TRUE(all.starts_with(text->text()));
        // The opposite side, right of x = 300 or below y = 100, must lead all the way to the end
        // within the same drag.
        Vector2 behind = multiLine ? Vector2(200, 80) : Vector2(320, 120);
        moveTo(behind);
        frames(100);
        EXPECT_EQ(field->caret(), static_cast<int>(all.size()));
        release(behind);
    }
}

}  // namespace
}  // namespace dorvo
