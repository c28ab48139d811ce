/*
 * Plays pointer input against widgets and checks which of them hears which event, in what order.
 * widget() puts a box on the canvas, names it for the scripts and notes the chosen events; tap(),
 * drag() and release() then feed the input, and heard() returns the entries so far and clears
 * them. Hooking up to events waits in a queue, so a test has to settle() before the first press.
 * Timing matters too, because a click holds back events for some frames after it, and thirty
 * frames make a second.
 */
#include "core/DorvoEventEnum.h"
#include "engine/input/Input.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/events/EventTrigger.h"
#include "support/UiTest.h"
#include "ui/DorvoComponent.h"
#include "ui/DorvoInputManager.h"
#include "ui/DragRebasing.h"
#include "ui/UIEventListener.h"
#include "ui/widgets/DorvoScrollRect.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

using Event = DorvoEventEnum;

class PointerTest : public testing::UiTest {
protected:
    /// A widget that the scripts know by its name, and whose events of some names are noted.
    Ref<DorvoComponent> widget(const std::string& name, Rect place, std::vector<std::string> events = {},
                               const Ref<SceneObject>& parent = nullptr) {
        Ref<DorvoComponent> made = box(name, place, parent)->add<DorvoComponent>();
        give(name, made);
        for (const std::string& event : events) note(made, event);
        return made;
    }
    void note(const Ref<DorvoComponent>& widget, const std::string& event) {
        widget->addEventListener(event, [this](DorvoEvent& heard) {
            // An event whose target isn't a component gets an empty name, so its entry begins with
            // the dot.
            Ref<DorvoComponent> target = heard.target.as<DorvoComponent>();
            std::string entry = (target ? target->sceneObject().name() : "") + "." + heard.name + " ";
            if (!noted.ends_with(entry)) noted += entry;  // the moves of a drag are one entry
        });
    }
    // Reading also clears the notes, so each check sees only what came since the last one.
    std::string heard() { return std::exchange(noted, {}); }
    // It settles first, because a widget whose hook-up is still queued would hear nothing of the
    // press.
    void swipe(Vector2 from, Vector2 to) { settle(), drag(from, to), release(to); }

    static constexpr Rect left{0, 0, 200, 200}, right{300, 0, 200, 200};
    // The first two are the middles of the rectangles; the third lies outside both.
    const Vector2 onLeft{100, 100}, onRight{400, 100}, nowhere{300, 900};
    std::string noted;
};

TEST_F(PointerTest, ATapIsHeardOnceHoweverOftenItWasHookedUp) {
    Ref<DorvoComponent> a = widget("a", left, {Event::OnMouseInEvent, Event::onMouseUpEvent, Event::OnMouseOutEvent});
    EXPECT_EQ(a->sceneObject().get<EventTrigger>(), nullptr) << "the hook-up waits for the queue";
    lua("log = '' function down(event) log = log .. event.data.x .. ' ' end function hit() log = log .. 'click ' end");
    // The same functions are added in two rounds with a settle() after each, so the second round
    // meets a finished hook-up. Each must still be called only once.
    for (int round = 0; round < 2; ++round, settle())
        ASSERT_EQ(lua("a:addEventListener('onMouseDownEvent', down) a:addEventListener('onClickEvent', hit)"), "");
    tap(onLeft);
    EXPECT_EQ(lua("return log"), "100 click ");
    EXPECT_EQ(heard(), "a.OnMouseInEvent a.onMouseUpEvent ") << "it is left just after the click";

    // Taking the trigger away also drops the listeners added before, so of them all only the click
    // that is added again is heard.
    lua("log = '' a:removeEventTrigger() a:addEventListener('onClickEvent', hit) a:callMouseEvent()");
    click(onLeft);
    EXPECT_EQ(lua("return log") + heard(), "click ");
}

TEST_F(PointerTest, ScriptsMayListenByNumber) {
    widget("a", left);
    // A listener given as a number is called through LuaDataProxy with that number as its id. The
    // event may itself arrive as a number, which getCurrEvent turns into the event.
    lua(R"(log = ''
           LuaDataProxy = LuaDataProxy or {}
           function LuaDataProxy.callFunc_event(id, event)
               if type(event) == 'number' then event = DorvoEvent.getCurrEvent(event) end
               log = log .. id .. event.name .. ' '
           end
           function LuaDataProxy.callFunc_time(id, args) log = log .. id .. 'frame' .. args[0] .. ' ' end
           function LuaDataProxy.removeByIdFromCS(id) log = log .. 'end' .. id .. ' ' end
           function take() local all = log log = '' return all end
           manager = DorvoDyBehaviour.New()
           a:addEventListener('onClickEvent', 7, 'test')
           DorvoLuaIO.listenerAppEvent('news', 8, 'test')
           manager:addEventListener('own', 9))");
    click(onLeft);
    lua("a:sendAppEvent('news') manager:dispatchEvent('own')");
    EXPECT_EQ(lua("return take()"), "7onClickEvent 8news 9own ");

    // Each removal is reported back through removeByIdFromCS. The events sent afterwards add
    // nothing, so only the three ends are in the log.
    lua("a:removeEventListener('onClickEvent', 7, 'test') DorvoLuaIO.removeAppEvent('news', 8, 'test')"
        "manager:removeEventListener('own', 9)");
    click(onLeft);
    lua("a:sendAppEvent('news') manager:dispatchEvent('own')");
    EXPECT_EQ(lua("return take()"), "end7 end8 end9 ");

    // The last argument comes back as args[0]. Three frames give two calls, and after the removal
    // no more follow.
    lua("timer = manager:addFrameListener(10, 'test', 'x')");
    frames(3);
    lua("manager:removeFrameListener(timer)");
    frames(3);
    EXPECT_EQ(lua("return take()"), "10framex 10framex end10 ");
}

TEST_F(PointerTest, WhatHoldsEventsBack) {
    Ref<DorvoComponent> a = widget("a", left, {Event::onClickEvent});
    Ref<DorvoComponent> b = widget("b", right, {Event::onMouseDownEvent, Event::onClickEvent});
    auto tapped = [&] { return tap(onRight), heard(); };
    const std::string both = "b.onMouseDownEvent b.onClickEvent ";

    click(onLeft), heard(), frames(8);
    EXPECT_EQ(tapped(), "b.onClickEvent ") << "the last frame after a click";
    frames(9);
    EXPECT_EQ(tapped(), both);
    // With this set, the press is heard even right after the tap before it.
    b->IsMouseEventWithoutDelay = true;
    EXPECT_EQ(tapped(), both);
    b->setEnabled(false);
    EXPECT_EQ(tapped(), "");
    b->setEnabled(true);
    DorvoInputManager::setdisabledTime(2);
    // Two seconds are 60 frames, so the first tap after these 58 is still held back and the second
    // one isn't.
    frames(58);
    EXPECT_EQ(tapped(), "");
    EXPECT_EQ(tapped(), both);
}

TEST_F(PointerTest, AReleaseGoesToWhoIsUnderThePointer) {
    widget("a", left, {Event::onMouseUpEvent});
    widget("b", right, {Event::onMouseUpEvent});
    widget("deaf", {0, 300, 200, 200});
    // Over a widget that doesn't listen for the release, flag_11 decides whether the pressed one
    // hears it. Over nothing, the pressed one hears it even without the flag.
    struct {
        Vector2 end;
        bool fallBack;
        const char* heard;
    } cases[] = {
        {onRight, true, "b.onMouseUpEvent "},  {{100, 400}, true, "a.onMouseUpEvent "}, {{100, 400}, false, ""},
        {nowhere, false, "a.onMouseUpEvent "}, {{50, 50}, false, "a.onMouseUpEvent "},
    };
    for (const auto& one : cases) {
        DorvoComponent::flag_11 = one.fallBack;
        swipe(onLeft, one.end);
        EXPECT_EQ(heard(), one.heard) << one.end.x << " " << one.end.y;
    }
}

TEST_F(PointerTest, ADragSwallowsItsClickUnlessItIsSlight) {
    Ref<DorvoComponent> a = widget("a", left, {Event::onClickEvent, Event::onDragDropRelease});
    // Without the check, a single unit of drag loses the click. With it, up to 10 on each axis is
    // slight and 11 is not; the axes are judged apart, as (10, -10) is longer than 11.
    struct {
        bool sensitive;
        Vector2 by;
        bool clicks;
    } cases[] = {{false, {1, 0}, false}, {true, {10, -10}, true}, {true, {-11, 0}, false}, {true, {0, 11}, false}};
    for (const auto& one : cases) {
        a->EnableCheckDensitivity = one.sensitive;
        // The 50 units between the press and onLeft don't count: the slack is measured from where
        // the drag began.
        settle(), press({50, 100}), moveTo(onLeft), moveTo(onLeft + one.by), release(onLeft + one.by);
        EXPECT_EQ(heard(), std::string(one.clicks ? "a.onClickEvent " : "") + "a.onDragDropRelease ") << one.by.x;
        // The swallowed click must not cost the next one.
        click(onLeft);
        EXPECT_EQ(heard(), "a.onClickEvent ");
    }
}

TEST_F(PointerTest, TheMovesBelongToWhoAskedFirst) {
    Ref<DorvoComponent> a = widget("a", left, {Event::onDragStart, Event::onDragDropMove, Event::touchMoveEvent});
    widget("b", right, {Event::touchMoveEvent, Event::onDragStart, Event::onDragDropMove});
    // Of the two move events, each widget gets only the one it listened for first. That is
    // onDragDropMove for a and touchMoveEvent for b, while the start of the drag is heard by both.
    swipe(onLeft, nowhere), swipe(onRight, nowhere);
    EXPECT_EQ(heard(), "a.onDragStart a.onDragDropMove b.onDragStart b.touchMoveEvent ");
    // This takes the start away along with the moves.
    a->removeDragEvent();
    swipe(onLeft, nowhere);
    EXPECT_EQ(heard(), "");
}

TEST_F(PointerTest, WhatIsHiddenUnderTheFingerHearsTheEndItself) {
    widget("below", left, {Event::onMouseUpEvent});
    Ref<SceneObject> panel = box("panel", {0, 0, 600, 200});
    Ref<DorvoComponent> a = widget("a", left, {Event::onMouseUpEvent, Event::onClickEvent}, panel);
    // What stands before the bar was heard while the finger was still down, and what follows it
    // came with the release.
    auto hidden = [&](bool briefly) {
        panel->setActive(false);
        // Shown again before a frame has passed, the panel counts as not hidden, and the press
        // goes on.
        if (briefly) panel->setActive(true);
        moveTo({120, 100});
        // The panel is back before the release, so silence after the bar means that the press had
        // ended, not that the widget was still hidden.
        panel->setActive(true);
        std::string first = heard();
        release({120, 100});
        return first + "| " + heard();
    };
    settle(), press(onLeft);
    EXPECT_EQ(hidden(true), "| a.onMouseUpEvent a.onClickEvent ");
    settle(), press(onLeft);
    EXPECT_EQ(hidden(false), "a.onMouseUpEvent | ");

    note(a, Event::onDragDropRelease);
    settle(), drag(onLeft, {150, 100});
    EXPECT_EQ(hidden(true), "| a.onMouseUpEvent a.onDragDropRelease ");
    settle(), drag(onLeft, {150, 100});
    EXPECT_EQ(hidden(false), "a.onMouseUpEvent a.onDragDropRelease | ");
    click(onLeft);
    EXPECT_EQ(heard(), "a.onMouseUpEvent a.onClickEvent ") << "no drag is left that would swallow it";
}

TEST_F(PointerTest, ALongPressEndsWithTheWidgetThatAnotherFingerHides) {
    Ref<DorvoComponent> a = widget("a", left, {Event::onKeepMouseDownEvent});
    a->setKeepMouseDownTime(1.5f);
    widget("b", right);
    // The press on a is still held by the first finger when the second one clicks b and hides it.
    lua("b:addEventListener('onClickEvent', function() a:forceHide() end)");
    settle(), press(onLeft);
    Input::fingerDown(2, onRight), frames(1);
    Input::fingerUp(2, onRight), frames(1);
    EXPECT_FALSE(a->sceneObject().isActive());
    // These two seconds exceed the 1.5 of the long press, so a timer that had outlived the widget
    // would show up in the notes.
    release(onLeft), frames(60);
    EXPECT_EQ(heard(), "");
}

// The least that takes part in rebasing: a component that adds nothing of its own to DragRebasing.
class Chat : public Component, public DragRebasing {
public:
    static void describe(ClassOf<Chat>& it) { it.extends<Component>(); }
};

TEST_F(PointerTest, AWidgetThatTakesDragsStillScrollsItsList) {
    Ref<SceneObject> view = box("view", {0, 0, 300, 600}), content = box("content", {0, -1000, 300, 3000}, view);
    Ref<ScrollRect> list = view->add<ScrollRect>();
    list->setContent(content->rectTransform());
    Ref<Chat> chat = view->add<Chat>();
    widget("row", {0, 1000, 300, 400}, {Event::onDragStart, Event::onClickEvent}, content);
    auto scrolled = [&] { return std::round(content->rectTransform()->anchoredPosition().y + 1000); };
    // The drag begins at 150, not at the press, so the list moves by 250 - 150 = 100.
    settle(), press(onLeft), moveTo({100, 150}), moveTo({100, 250});
    EXPECT_EQ(scrolled(), 100);

    // This stands for a list that moves its content in the middle of a drag.
    content->rectTransform()->setAnchoredPosition({0, -1000});
    chat->bNeedEndDrag = true;
    // With bNeedEndDrag set, the drag begins anew at 260, so the content moves by 280 - 260 = 20.
    // Counted from the old beginning it would be 130.
    moveTo({100, 260}), moveTo({100, 280});
    EXPECT_EQ(scrolled(), 20) << "it goes on from where the list has put its content";
    release({100, 280});
    // The widget hears the start once, although the list has begun its drag twice, and the click
    // is swallowed.
    EXPECT_EQ(heard(), "row.onDragStart ");
}

TEST_F(PointerTest, ADragAlsoReachesTheItemAndTheOuterView) {
    Ref<SceneObject> view = box("view", {0, 0, 300, 600}), content = box("content", {0, -1000, 300, 3000}, view);
    view->add<DorvoScrollRect>()->setContent(content->rectTransform());
    Ref<SceneObject> item = box("item", {0, 1000, 300, 400}, content);
    note(item->add<DorvoItemRender>(), Event::onDragDropRelease);
    // The item has a scroll view of its own, which must not keep the drag from the outer one:
    // -1000 + 100 = -900.
    item->add<ScrollRect>()->setContent(box("inner", {0, 0, 1, 1}, item)->rectTransform());
    widget("button", left, {Event::onDragDropRelease}, item);
    settle(), press(onLeft), moveTo({100, 150}), moveTo({100, 250});
    EXPECT_NEAR(content->rectTransform()->anchoredPosition().y, -900, 0.1);
    release({100, 250});
    EXPECT_EQ(heard(), "item.onDragDropRelease button.onDragDropRelease ");
}

TEST_F(PointerTest, ALongPressAndItsSound) {
    widget("a", left, {Event::onKeepMouseDownEvent});
    // The second sound id replaces the first. Each of the three holds plays it once, so the log
    // ends as "yyy", and after nil the click is silent.
    ASSERT_EQ(lua("sounds = '' DorvoLuaHooks = DorvoLuaHooks or {} "
                  "function DorvoLuaHooks.buttonClick(id) sounds = sounds .. id end "
                  "a.bindSoundId = 'x' a.keepMouseDownTime = 1.5 a.bindSoundId = 'y'"),
              "");
    auto heldFor = [&](int count) {
        // The frames after the release would bring out a long press that was told too late.
        return settle(), press(onLeft), frames(count), release(onLeft), frames(60), heard();
    };
    // The 1.5 seconds are 45 frames, so 40 are too few and 50 are enough.
    EXPECT_EQ(heldFor(40), "");
    EXPECT_EQ(heldFor(50), ".onKeepMouseDownEvent ");
    lua("a.keepMouseDownTime = 1");
    // With a time of 1 no long press is told, although 50 frames are longer than a second.
    EXPECT_EQ(heldFor(50), "");
    lua("a.bindSoundId = nil");
    click(onLeft);
    EXPECT_EQ(lua("return sounds"), "yyy");
}

TEST_F(PointerTest, AWidgetMayEndInsideItsOwnEvents) {
    for (std::string event : {"onMouseDownEvent", "onDragStart", "onDragDropMove", "onMouseUpEvent"}) {
        // Both ways of ending run while the widget's own event is being handled. Nothing of the
        // rest of the drag may reach it afterwards, not even the release it listens for.
        for (std::string end : {"a:Dispose()", "a:removeEventTrigger()"}) {
            Ref<DorvoComponent> a = widget("a", left, {Event::onClickEvent, Event::onDragDropRelease});
            ASSERT_EQ(lua("a:addEventListener('" + event + "', function() " + end + " end)"), "");
            swipe(onLeft, {150, 150});
            EXPECT_EQ(heard(), "") << event << " " << end;
            // In half of the cases the script has already disposed of the widget, so a second call
            // has to do no harm.
            a->Dispose();
        }
    }
}

TEST_F(PointerTest, AScreenLeavesNothingBehind) {
    auto livingAfterAScreen = [&] {
        Ref<SceneObject> screen = box("screen", left);
        screen->add<ScrollRect>()->setContent(box("content", left, screen)->rectTransform());
        Ref<DorvoComponent> row = box("row", left, screen)->add<DorvoComponent>();
        note(row, Event::onDragStart);
        row->setKeepMouseDownTime(100);
        // The function holds the screen that it is attached to. This circle must be broken when
        // the screen is destroyed, or the object would stay alive.
        UIEventListener::Get(*screen)->onClick = [screen](auto&&...) {};
        // The last press is still held when the screen goes, so the input side must let go of the
        // widget as well.
        swipe(onLeft, nowhere), press(onLeft);
        note(row, Event::onClickEvent);  // still in the queue
        // The local reference is given up too, or it would itself keep the screen alive in the
        // count.
        std::exchange(screen, nullptr)->destroy();
        row = nullptr;
        release(nowhere), settle();
        std::string all;
        for (const LivingCount& one : livingObjects()) all += std::to_string(one.count) + " " + one.className + ", ";
        return all;
    };
    std::string first = livingAfterAScreen();
    // The first round may create things that are meant to stay, so the second is compared with it
    // rather than with an empty list.
    EXPECT_EQ(livingAfterAScreen(), first);
}

TEST_F(PointerTest, TwoWidgetsShareAnObject) {
    Ref<DorvoComponent> first = widget("a", left, {Event::onClickEvent});
    Ref<DorvoComponent> second = first->sceneObject().add<DorvoComponent>();
    note(second, Event::onMouseDownEvent);
    click(onLeft);
    EXPECT_EQ(heard(), "a.onMouseDownEvent a.onClickEvent ");

    // The trigger belongs to both widgets, so removing it through the first also ends the press
    // event of the second. What the second asks for next needs a new trigger.
    first->removeEventTrigger();
    note(second, Event::onMouseUpEvent);
    second->callMouseEvent();
    click(onLeft);
    EXPECT_EQ(heard(), "a.onMouseUpEvent ") << "it mustn't hook up to the trigger that is on its way out";
}

TEST_F(PointerTest, TheListenerOfTheScripts) {
    give("object", box("a", left));
    // The step is passed only for drags: 1 at the start, 2 for a move and 3 at the end, which
    // comes after the click. A plain function and a wrapped delegate are both accepted.
    ASSERT_EQ(lua(R"(log = ''
        local function noting(what)
            return function(object, _, step) log = log .. object.name .. what .. (step or '') .. ' ' end
        end
        local listener = UIEventListener.Get(object)
        assert(listener == UIEventListener.Get(object))
        listener.onHover, listener.onMouseUp, listener.onDragChanged = noting '.hover', noting '.up', noting '.drag'
        listener.onClick = UIEventListener.PointerEvtDelegate(noting '.click'))"),
              "");
    press(onLeft), moveTo({150, 100}), release({150, 100});
    EXPECT_EQ(lua("return log"), "a.hover a.drag1 a.drag2 a.up a.click a.drag3 a.hover ");
}

TEST_F(PointerTest, AGroupSelectsOneOfItsMembers) {
    widget("a", left, {Event::selectedEvent}), widget("b", right);
    ASSERT_EQ(lua(R"(log, group = '', CompGroup.New()
        group:add(a) group:add(b)
        group:addEventListener('onChangeEvent', function(event) log = log .. event.data end))"),
              "");
    // The second click on b selects what is already selected and isn't told, so the log gets 1 and
    // then 0.
    click(onRight), click(onRight), click(onLeft);
    // Index 2 is outside the group and is ignored. With selectSameEvt on, setting 0 again is told
    // once more, which makes the log "100".
    lua("group:setSelectedIndex(2) group.selectSameEvt = true group.selectedIndex = 0");
    EXPECT_EQ(lua("return log .. ' ' .. group.selectedIndex") + heard(), "100 0");
    lua("group:remove(b)");
    // A removed member no longer selects, and with it gone nothing is selected, which reads as -1.
    click(onRight);
    EXPECT_EQ(lua("return log .. ' ' .. group.selectedIndex"), "100 -1");
}

TEST_F(PointerTest, StageEventsNameWhatWasPressedAlsoWithoutTheLog) {
    DorvoDebug::enabled = false;
    Ref<DorvoComponent> a = widget("a", left), b = widget("b", right);
    for (auto name : {Event::stageLeftMouseDownEvent, Event::stageLeftMouseUpEvent, Event::quitGameEvent})
        a->listenerAppEvent(name, [this](DorvoEvent& event) { noted += "[" + event.data.toText() + "]"; });
    // The data names what is under the pointer at the press and at the release, and is empty where
    // there is nothing.
    swipe(onLeft, onRight), tap(nowhere);
    EXPECT_EQ(heard(), "[a][b][][]");
    DorvoInputManager::setdisabledTime(5);
    Input::keyDown(Key::escape);
    tap(onLeft);
    EXPECT_EQ(heard(), "[]") << "only the quit key";
}

TEST_F(PointerTest, ManyWidgetsComeAtThePaceOfTheBudgets) {
    std::vector<Ref<DorvoComponent>> all;
    for (int i = 0; i < 303; ++i) {
        all.push_back(box("one", left)->add<DorvoComponent>());
        all.back()->forceHide();
        all.back()->show();
        note(all.back(), Event::onClickEvent);
        // Their entries are already queued, and they must be passed over without using up a share
        // of a frame.
        if (i < 3) all.back()->Dispose();  // these cost nothing of a budget
    }
    all.erase(all.begin(), all.begin() + 3);
    auto count = [&](auto is) { return std::ranges::count_if(all, [&](auto& one) { return is(one->sceneObject()); }); };
    // Each frame shows up to 60 widgets and hooks up 5, so the 300 are visible after 5 frames but
    // have their triggers only after 60.
    for (int frame = 0; frame <= 60; ++frame, frames(1)) {
        ASSERT_EQ(count([](SceneObject& one) { return one.isActive(); }), std::min(60 * frame, 300));
        ASSERT_EQ(count([](SceneObject& one) { return one.get<EventTrigger>() != nullptr; }), 5 * frame);
    }
}

TEST(DorvoInputManagerTest, TheDirectionsOfAJoystick) {
    using Dir = DorvoInputManager::Dir;
    // y points up. A diagonal goes to one of its two neighbours, for example (1, -1) to Right and
    // (-1, -1) to Bottom, and a value that is no number gives None.
    struct {
        float x, y;
        std::int32_t dir;
    } cases[] = {
        {0, 1, Dir::Top},  {1, 0, Dir::Right},  {0, -1, Dir::Bottom},  {-1, 0, Dir::Left},  {1, 1, Dir::Top},
        {-1, 1, Dir::Top}, {1, -1, Dir::Right}, {-1, -1, Dir::Bottom}, {NAN, 1, Dir::None},
    };
    for (auto one : cases) EXPECT_EQ(DorvoInputManager::getDir(one.x, one.y), one.dir) << one.x << " " << one.y;
}

}  // namespace
}  // namespace dorvo
