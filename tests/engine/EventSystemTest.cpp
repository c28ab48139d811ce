/*
 * Plays fingers, mouse, wheel and keys against boxes on a canvas and checks which objects hear
 * which events, and in what order. Input calls come first, and their events arrive when a frame
 * runs. Listeners write what they hear into one shared string, which a frame or a tap returns and
 * empties, so an expectation covers only what came since the last one. Some tests destroy or
 * replace objects from within handlers and hit filters, and the event system has to carry on with
 * what is left.
 */
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/events/EventTrigger.h"
#include "engine/ui/events/GraphicRaycaster.h"
#include "engine/ui/events/HitFilter.h"
#include "support/Errors.h"
#include "support/TouchScreen.h"

namespace dorvo {
namespace {

// Indexed by the value of EventKind, so the order here must match that enumeration.
constexpr const char* names[] = {"enter", "exit",   "down",   "up",       "click",    "prepare", "begin", "drag",
                                 "end",   "scroll", "select", "selected", "deselect", "move",    "submit"};
using Kinds = std::vector<EventKind>;

class EventSystemTest : public testing::TouchScreen {
protected:
    // Each call adds another trigger, so an object may carry several. The name is copied here and
    // not looked up when the event comes: after a rename, older listeners still write the old
    // name.
    void listen(const Ref<SceneObject>& object, const Kinds& kinds) {
        Ref<EventTrigger> trigger = object->add<EventTrigger>();
        for (EventKind kind : kinds)
            trigger->entries.push_back(
                create<EventTrigger::Entry>(kind, [this, kind, name = object->name()](BaseEventData& event) {
                    heard += name + " " + names[static_cast<int>(kind)];
                    if (kind == EventKind::up) {
                        // The cast relies on up events carrying PointerEventData, so it must stay
                        // behind the check of the kind.
                        auto& hovered = static_cast<PointerEventData&>(event).hovered;
                        heard += " over " + (hovered.empty() ? "nothing" : hovered.back()->name());
                    }
                    heard += "; ";
                }));
    }
    std::string frame() {
        World::frame();
        return std::exchange(heard, {});
    }
    std::string tap(Vector2 point) {
        TouchScreen::tap(point);
        return std::exchange(heard, {});
    }

    std::string heard;
    const Kinds touches{EventKind::down, EventKind::up, EventKind::click};
    const Kinds drags{EventKind::beginDrag, EventKind::drag, EventKind::endDrag};
};

TEST_F(EventSystemTest, ReleaseIsUpThenClickThenEndOfDrag) {
    Ref<SceneObject> button = box("button", {0, 0, 100, 100});
    listen(button, touches);
    EXPECT_EQ(tap({50, 50}), "button down; button up over button; button click; ");
    EXPECT_EQ(tap({150, 50}), "");

    listen(button, drags);
    Input::fingerDown(1, {10, 10});
    // Nine pixels from the press are not yet a drag; the tenth, below, begins one.
    Input::fingerMove(1, {19, 10});
    EXPECT_EQ(frame(), "button down; ");  // it may tremble
    Input::fingerMove(1, {20, 10});
    EXPECT_EQ(frame(), "button begin; button drag; ");
    // A finger that rests sends no further drag.
    EXPECT_EQ(frame(), "");
    Input::fingerUp(1, {30, 10});
    // The movement to 30 is told before the release. The click survives the drag because the
    // object pressed is also the one dragged.
    EXPECT_EQ(frame(), "button drag; button up over button; button click; button end; ");
}

TEST_F(EventSystemTest, AListTakesTheDragOverAndDropsTheClick) {
    Ref<SceneObject> list = box("list", {0, 0, 200, 500});
    listen(list, drags);
    listen(box("row", {0, 0, 200, 50}, list), touches);
    EXPECT_EQ(tap({50, 20}), "row down; row up over row; row click; ");
    Input::fingerDown(1, {50, 20});
    frame();
    Input::fingerMove(1, {50, 45});
    // The row has no drag listeners, so the drag goes to the list that holds it. The row gets its
    // up at that moment and is then out of it: no click follows, even though the finger is lifted
    // where it went down.
    EXPECT_EQ(frame(), "row up over row; list begin; list drag; ");
    Input::fingerUp(1, {50, 20});
    EXPECT_EQ(frame(), "list drag; list end; ");
}

TEST_F(EventSystemTest, ThePressedObjectIsToldWhereTheFingerWasLifted) {
    listen(box("a", {0, 0, 100, 100}), touches);
    Ref<SceneObject> b = box("b", {100, 0, 100, 100});
    listen(b, touches);
    box("label", {20, 20, 50, 50}, b);
    box("bare", {0, 200, 100, 100});
    struct {
        Vector2 lifted;
        const char* events;
    } cases[] = {
        {{140, 40}, "a up over b; "},  // through its label
        {{50, 250}, "a up over bare; "},
        {{50, 150}, "a up over nothing; "},
    };
    // The finger goes down on a each time, and a hears the up wherever the finger ends, but no
    // click, since it ends elsewhere. A label without listeners gives way to b, which holds it,
    // while bare, without listeners too, is named itself.
    for (auto& [lifted, events] : cases) {
        Input::fingerDown(1, {50, 50});
        frame();
        Input::fingerUp(1, lifted);
        EXPECT_EQ(frame(), events);
    }
    Input::fingerDown(1, {50, 50});
    frame();
    Input::fingerCancel(1);
    EXPECT_EQ(frame(), "a up over a; ");  // no click
}

TEST_F(EventSystemTest, EnteringIsToldToAllUnderThePointer) {
    Ref<SceneObject> panel = box("panel", {0, 0, 200, 200});
    Ref<SceneObject> button = box("button", {0, 0, 100, 100}, panel);
    for (auto& one : {panel, button}) listen(one, {EventKind::enter, EventKind::exit});
    Input::mouseMove({150, 50});
    EXPECT_EQ(frame(), "panel enter; ");
    // Going into a child does not leave its parent, so the panel hears no exit.
    Input::mouseMove({50, 50});
    EXPECT_EQ(frame(), "button enter; ");
    // The mouse stays where it is. The button still hears its exit although it was destroyed, and
    // the panel, still under the mouse, hears nothing.
    button->destroy();
    EXPECT_EQ(frame(), "button exit; ");
    Input::mouseMove({500, 500});
    EXPECT_EQ(frame(), "panel exit; ");
    EXPECT_EQ(tap({150, 50}), "panel enter; panel exit; ");  // a lifted finger is nowhere
}

TEST_F(EventSystemTest, HitsFollowTheDrawingOrder) {
    // Both cover the same place, and the one made later is drawn on top.
    Ref<SceneObject> low = box("low", {0, 0, 100, 100}), high = box("high", {0, 0, 100, 100});
    EXPECT_EQ(EventSystem::objectAt({50, 50}), high);
    Ref<Canvas> raised = low->add<Canvas>();
    raised->setOverridesSorting(true);
    raised->setSortingOrder(50);
    EXPECT_EQ(EventSystem::objectAt({50, 50}), low);
    // This search covers both canvases, while the raycaster below answers only for the canvas that
    // it sits on.
    EXPECT_EQ(GraphicRaycaster::allHits({50, 50}).size(), 2);

    Ref<GraphicRaycaster> own = low->add<GraphicRaycaster>();
    EXPECT_EQ(own->hits({50, 50}).size(), 1);
    // A raycaster that is switched off takes its canvas out of the search, so high is hit although
    // low is drawn over it.
    own->setEnabled(false);
    EXPECT_EQ(EventSystem::objectAt({50, 50}), high);
    // The raycaster of low is still off, so without high nothing is left to hit.
    high->get<Image>()->setHitTarget(false);
    EXPECT_FALSE(EventSystem::objectAt({50, 50}));

    high->get<Image>()->setHitTarget(true);
    high->destroy();  // gone from this moment on
    EXPECT_FALSE(EventSystem::objectAt({50, 50}));

    own->setEnabled(true);
    low->transform().setLocalPosition({0, 0, 1002});  // how lists hide their rows
    // The point is taken from low after the move, so it is missed for its z alone.
    EXPECT_FALSE(EventSystem::objectAt(Vector2(low->transform().position()) + Vector2(50)));
}

TEST_F(EventSystemTest, PressingSelects) {
    Ref<SceneObject> field = box("field", {0, 0, 100, 100});
    listen(field,
           {EventKind::select, EventKind::updateSelected, EventKind::deselect, EventKind::move, EventKind::submit});
    EXPECT_EQ(tap({50, 50}), "field select; field selected; ");
    EXPECT_EQ(EventSystem::selected(), field);
    Input::keyDown(Key::left);
    Input::keyDown(Key::enter);
    // The selected object gets its update before the keys of the frame are handled. In the same
    // way the update below still comes before the press outside deselects it.
    EXPECT_EQ(frame(), "field selected; field move; field submit; ");
    Input::fingerDown(1, {500, 500});
    EXPECT_EQ(frame(), "field selected; field deselect; ");
    EXPECT_FALSE(EventSystem::selected());
}

TEST_F(EventSystemTest, TheWheelScrollsWhatIsUnderTheMouse) {
    Ref<SceneObject> list = box("list", {0, 0, 200, 500});
    listen(list, {EventKind::scroll});
    box("row", {0, 0, 200, 50}, list);
    Input::mouseMove({50, 20});
    Input::wheelTurn({0, -1});
    // The row has no scroll listener, so the event goes up to the list. One turn of the wheel
    // lasts for one frame.
    EXPECT_EQ(frame(), "list scroll; ");
    EXPECT_EQ(frame(), "");
}

TEST_F(EventSystemTest, HandlersMayDestroyWhatTheyBelongTo) {
    Ref<SceneObject> button = box("button", {0, 0, 100, 100});
    Ref<EventTrigger> trigger = button->add<EventTrigger>();
    // This trigger was added first and destroys the button in the midst of the down event. The
    // second trigger, added next, must then hear nothing: not that down, nor an up or a click.
    trigger->entries.push_back(
        create<EventTrigger::Entry>(EventKind::down, [&](BaseEventData&) { button->destroyNow(); }));
    listen(button, touches);
    EXPECT_EQ(tap({50, 50}), "");
}

TEST_F(EventSystemTest, WhatIsRemovedAtTheReleaseGetsNoClick) {
    Ref<SceneObject> button = box("button", {0, 0, 100, 100});
    listen(button, {EventKind::click});
    Ref<EventTrigger> old(button->get<EventTrigger>());
    // The rename has to come before listen, which copies the name. The click is heard as "new", so
    // its listeners are looked up only after the up was handled. A "button click" would come from
    // the trigger just destroyed.
    old->entries.push_back(create<EventTrigger::Entry>(EventKind::up, [&](BaseEventData&) {
        old->destroy();
        button->setName("new");
        listen(button, {EventKind::click});
    }));
    EXPECT_EQ(tap({50, 50}), "new click; ");
    button->get<EventTrigger>()->entries.push_back(
        create<EventTrigger::Entry>(EventKind::up, [&](BaseEventData&) { button->destroy(); }));
    EXPECT_EQ(tap({50, 50}), "");
}

TEST_F(EventSystemTest, APageWhoseCameraIsNotRunningIsNotTouched) {
    Ref<SceneObject> button = box("button", {0, 0, 100, 100}), eye = SceneObject::make("eye");
    listen(button, {EventKind::click});
    Canvas& page = *canvas->get<Canvas>();
    page.setMode(Canvas::Mode::camera);
    page.setCamera(eye->add<Camera>());
    EXPECT_EQ(tap({50, 50}), "button click; ");
    eye->setActive(false);
    EXPECT_EQ(tap({50, 50}), "");
    // The exchange empties eye first, so the test itself holds no reference to the destroyed
    // camera's object.
    std::exchange(eye, nullptr)->destroy();
    frames(2);
    // A page whose camera was destroyed is not treated like one without a camera: it stays out of
    // reach until its camera is set to null.
    EXPECT_EQ(tap({50, 50}), "");
    World::noteChange();
    EXPECT_TRUE(Canvas::shown().empty());
    page.setCamera(nullptr);
    EXPECT_EQ(tap({50, 50}), "button click; ");
    page.setMode(Canvas::Mode::world);  // and there is no main camera
    EXPECT_TRUE(Canvas::shown().empty());
}

// Answers hit tests with a function that the test supplies. It must be set before a hit test
// reaches the object, since calling an empty std::function throws std::bad_function_call.
struct Filter : Component, HitFilter {
    static void describe(ClassOf<Filter>& it) { it.extends<Component>(); }
    bool isHit(Vector2, const Camera*) const override { return answer(); }
    std::function<bool()> answer;
};

TEST_F(EventSystemTest, AHitFilterMayFailAndMayDestroy) {
    testing::expectErrors();
    listen(box("below", {0, 0, 100, 100}), {EventKind::click});
    Ref<SceneObject> button = box("button", {0, 0, 100, 100});
    listen(button, {EventKind::click});
    Ref<Filter> filter = button->add<Filter>();
    // A filter that throws counts as hit, so the button still gets its click.
    filter->answer = []() -> bool { throw Error("no answer"); };
    EXPECT_EQ(tap({50, 50}), "button click; ");
    // The comma destroys the button first and then asks for the shown canvases in the midst of the
    // search. Even if the answer is true, a destroyed button is not hit, and the tap goes through
    // to the box below.
    filter->answer = [&] { return button->destroyNow(), Canvas::shown().size() == 1; };
    EXPECT_EQ(tap({50, 50}), "below click; ");
}

}  // namespace
}  // namespace dorvo
