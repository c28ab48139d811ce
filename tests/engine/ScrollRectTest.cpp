/*
 * Scrolls a list with fingers, the wheel, a scrollbar and direct calls, and checks the offset of
 * its content after simulated frames. The fixture builds a window 300 high on rows 1000 high,
 * which leaves 700 to scroll. The offset runs from 0 at the top to 700 at the bottom, while the
 * normalized position runs the other way, from 1 to 0. Listeners record clicked rows and told
 * changes, so the tests can also check how often something was reported.
 */
#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/controls/Scrollbar.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/events/EventTrigger.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/ui/layout/LineLayoutGroup.h"
#include "support/TouchScreen.h"

namespace dorvo {
namespace {

/// A window of 200 by 300 on ten rows of 100 that are buttons.
class ScrollRectTest : public testing::TouchScreen {
protected:
    ScrollRectTest() {
        Ref<SceneObject> window = box("list", {100, 100, 200, 300});
        window->add<RectMask>();
        view = window->add<ScrollRect>();
        view->horizontal = false;
        Ref<SceneObject> rows = SceneObject::makeRect("rows", Ref<Transform>(&window->transform()));
        content = rows->rectTransform();
        // Anchored and pivoted at the top left, so that the anchored y is the distance scrolled.
        content->setAnchorMin({0, 1});
        content->setAnchorMax({0, 1});
        content->setPivot({0, 1});
        content->setSizeDelta({200, 1000});
        content->setAnchoredPosition({0, 0});
        view->setContent(content);
        for (int i = 0; i < 10; ++i) {
            // Row 0 lies at the top, from 900 to 1000 above the bottom of the content.
            Ref<SceneObject> row = box("row", {0, 900 - i * 100.0f, 200, 100}, rows);
            row->add<Button>()->onClick().add([this, i](const Value&) { clicked += std::to_string(i) + " "; });
        }
        view->onValueChanged().add([this](const Value& value) { ++changes, told = value.vector2(); });
        // Lets the layout settle; showing the list for the first time isn't told as a change.
        frames(2);
        EXPECT_EQ(changes, 0);
    }
    float offset() { return content->anchoredPosition().y; }

    Ref<ScrollRect> view;
    Ref<RectTransform> content;
    std::string clicked;
    int changes = 0;
    Vector2 told{0};
};

TEST_F(ScrollRectTest, ATapPressesOnceAndADragNothing) {
    tap({200, 350});
    EXPECT_EQ(clicked, "0 ");
    // Eight steps of 25: the first one starts the drag and doesn't move the content, so 175
    // remain.
    drag({200, 150}, {200, 350}, 8);
    EXPECT_FLOAT_EQ(offset(), 200 - 25);  // from where the drag began
    frames(10);                           // held still, so that it won't glide
    release({200, 350});
    frames(5);
    EXPECT_EQ(clicked, "0 ");
    EXPECT_NEAR(offset(), 175, 5);
    EXPECT_GT(changes, 5);
    // At the bottom, row 9 fills the lowest 100 of the window, from 100 to 200.
    view->setNormalizedPosition(1, 0);
    tap({200, 150});
    EXPECT_EQ(clicked, "0 9 ");
    // The content's top is now at 1100, so row 6 lies under this point, but the window ends at
    // 400.
    tap({200, 450});  // a row that the window cuts off
    EXPECT_EQ(clicked, "0 9 ");
}

TEST_F(ScrollRectTest, PositionsAreExactAndToldOnce) {
    view->setNormalizedPosition(1, 0.25f);
    // (1 - 0.25) * 700 = 525.
    EXPECT_FLOAT_EQ(offset(), 525);
    EXPECT_FLOAT_EQ(view->normalizedPosition(1), 0.25f);
    // A change is told during a frame and not from within the setter.
    EXPECT_EQ(changes, 0);
    frames(3);
    EXPECT_EQ(changes, 1);
    EXPECT_FLOAT_EQ(told.y, 0.25f);
    view->setNormalizedPosition(1, 0.25f);
    frames(3);
    EXPECT_EQ(changes, 1);

    // What a listener does to the content isn't told again.
    view->onValueChanged().add([this](const Value&) { content->setAnchoredPosition({0, 0}); });
    view->setNormalizedPosition(1, 0);
    frames(3);
    // Told once for the scroll, not a second time for the listener's own move back to the top.
    EXPECT_EQ(changes, 2);
    EXPECT_FLOAT_EQ(offset(), 0);

    content->setSizeDelta({200, 100});  // fits in
    EXPECT_FLOAT_EQ(view->normalizedPosition(1), 0);
    view->setNormalizedPosition(1, 1);
    EXPECT_FLOAT_EQ(offset(), 0);
}

TEST_F(ScrollRectTest, ItGlidesAndIsPulledBack) {
    drag({200, 150}, {200, 350});
    release({200, 350});
    float released = offset();
    frames(30);
    EXPECT_GT(offset(), released + 50);

    view->setNormalizedPosition(1, 1);
    drag({200, 350}, {200, 150}, 20);
    EXPECT_LT(offset(), -50);  // follows the finger beyond its end, but lags behind
    EXPECT_GT(offset(), -150);
    EXPECT_GT(view->normalizedPosition(1), 1);
    release({200, 150});
    frames(30);
    EXPECT_NEAR(offset(), 0, 0.001);
    int before = changes;
    frames(5);
    // Once at rest, no more changes are told.
    EXPECT_EQ(changes, before);

    view->setNormalizedPosition(1, 0.5f);
    view->setVelocity({0, 1000});
    // Gives the row a handler for drags, so that the row and not the list would take this one.
    EventSystem::objectAt({200, 200})->add<EventTrigger>()->entries = {
        create<EventTrigger::Entry>(EventKind::drag, [](BaseEventData&) {})};
    press({200, 200});  // a touch stops it, whoever would take the drag
    float stopped = offset();
    frames(3);
    EXPECT_FLOAT_EQ(offset(), stopped);
}

TEST_F(ScrollRectTest, TheSameDragEventMayComeSeveralTimes) {
    Ref<PointerEventData> event = create<PointerEventData>();
    event->position = {200, 150};
    for (int i = 0; i < 3; ++i) view->onBeginDrag(*event);
    event->position = {200, 250};
    for (int i = 0; i < 3; ++i) view->onDrag(*event);
    // The offset is measured from where the drag began, so three equal events give 100 and not
    // 300.
    EXPECT_FLOAT_EQ(offset(), 100);
    event->pointerId = 4;  // another finger, which hasn't begun a drag
    event->position = {200, 400};
    view->onDrag(*event);
    EXPECT_FLOAT_EQ(offset(), 100);
}

TEST_F(ScrollRectTest, TheWheelStopsAtTheEnd) {
    Input::mouseMove({200, 200});
    Input::wheelTurn({0, -2});
    World::frame();
    // A notch scrolls by 40. Three back would lead to 80 - 120 = -40, which is cut to 0.
    EXPECT_FLOAT_EQ(offset(), 80);
    Input::wheelTurn({0, 3});
    World::frame();
    EXPECT_FLOAT_EQ(offset(), 0);
}

TEST_F(ScrollRectTest, SidewaysTheWheelGoesOnWhenItIsTurnedDownOrToTheRight) {
    view->horizontal = true, view->vertical = false;
    content->setSizeDelta({1000, 300});
    Input::mouseMove({200, 200});
    // Each turn goes on from the one before: -80, then -120 for one to the right, and back by 40
    // each for up and left.
    for (auto [notches, x] : {std::pair{Vector2(0, -2), -80}, {{1, 0}, -120}, {{0, 1}, -80}, {{-1, 0}, -40}}) {
        Input::wheelTurn(notches);
        World::frame();
        EXPECT_FLOAT_EQ(content->anchoredPosition().x, x);
    }
}

TEST_F(ScrollRectTest, AScrollbarGoesWithIt) {
    Ref<SceneObject> track = box("track", {310, 100, 20, 300});
    Ref<Scrollbar> bar = track->add<Scrollbar>();
    bar->setHandle(box("handle", {0, 0, 20, 0}, track)->rectTransform());
    // Puts the value 1 at the top, as the normalized position has it.
    bar->setDirection(SlidingControl::Direction::bottomToTop);
    view->setScrollbar(1, bar);
    view->setNormalizedPosition(1, 0.5f);
    frames(1);
    EXPECT_FLOAT_EQ(bar->value(), 0.5f);
    // The window shows 300 of 1000, so the handle takes 0.3 of the track, or 90.
    EXPECT_FLOAT_EQ(bar->size(), 0.3f);
    EXPECT_FLOAT_EQ(bar->handle()->rect().height, 90);

    // A handle of 90 at the lower end has its middle at 100 + 45 = 145.
    drag({320, 250}, {320, 145});  // takes the handle by its middle down to the end
    EXPECT_NEAR(view->normalizedPosition(1), 0, 0.001);
}

TEST_F(ScrollRectTest, AWindowThatIsOpeningFromNothingCanBeScrolled) {
    // A scale of zero can't be undone, so the 700 must not be worked out from scaled positions.
    view->transform().setLocalScale(Vector3(0));
    view->setNormalizedPosition(1, 0);
    frames(2);
    view->transform().setLocalScale(Vector3(1));
    EXPECT_FLOAT_EQ(offset(), 700);
}

TEST_F(ScrollRectTest, ASecondThumbTakesOver) {
    drag({200, 150}, {200, 250});
    float taken = offset();
    Input::fingerDown(2, {150, 150});
    frames(1);
    // This move of 20 starts the second finger's drag, which is counted from here.
    Input::fingerMove(2, {150, 170});
    frames(1);
    Input::fingerMove(2, {150, 270});
    moveTo({200, 120});
    // The first finger has moved down by now, but the content follows the second alone, by 270 -
    // 170.
    EXPECT_FLOAT_EQ(offset(), taken + 100);
    release({200, 120});
    Input::fingerMove(2, {150, 290});
    frames(1);
    EXPECT_FLOAT_EQ(offset(), taken + 120);
}

TEST_F(ScrollRectTest, ItsBarIsRightBeforeAnythingMoves) {
    Ref<Scrollbar> bar = box("track", {310, 100, 20, 300})->add<Scrollbar>();
    view->setScrollbar(1, bar);
    frames(1);
    EXPECT_FLOAT_EQ(bar->value(), 1);
    EXPECT_FLOAT_EQ(bar->size(), 0.3f);
}

TEST_F(ScrollRectTest, ScrolledToItsEndItShowsTheLineThatWasJustAdded) {
    content->sceneObject().add<VerticalLayoutGroup>()->setSizesChildren(1, false);
    content->sceneObject().add<ContentSizeFitter>()->setFit(1, ContentSizeFitter::Fit::preferred);
    frames(1);
    box("news", {0, 0, 200, 100}, content->owner());
    // Asked for before the layout has taken in the new line. The content grows to 1100, so the end
    // is at 800; the old height would give 700.
    view->setNormalizedPosition(1, 0);
    frames(1);
    EXPECT_FLOAT_EQ(offset(), 800);
}

}  // namespace
}  // namespace dorvo
