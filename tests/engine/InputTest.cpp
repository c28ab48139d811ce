/*
 * Feeds finger, mouse and key events to Input and reads the resulting state after World::frame().
 * Events wait in one queue and a frame applies them in order, but it stops before one that would
 * undo a change made in the same frame, so that no press or release goes unseen. The tests
 * therefore count frames exactly: pressed and released hold for a single frame, held lasts until
 * the release.
 */
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"

namespace dorvo {
namespace {

/// The touches of this frame, as "index phase x,y".
std::string touches() {
    // The order must be that of Touch::Phase, whose value is the index here.
    static constexpr const char* phases[] = {"began", "moved", "stationary", "ended", "canceled"};
    std::string text;
    for (const Touch& touch : Input::touches())
        text += std::to_string(touch.index) + " " + phases[static_cast<int>(touch.phase)] + " " +
                Value(touch.position).toText() + "; ";
    return text;
}

TEST(InputTest, TheFirstFingerIsTheMouse) {
    Input::fingerDown(70, {10, 20});
    World::frame();
    EXPECT_TRUE(Input::isPressed(0) && Input::isHeld(0));
    EXPECT_EQ(Input::mousePosition(), Vector2(10, 20));
    EXPECT_EQ(Input::axis("Mouse X"), 0);

    // The ids 70 and 71 are the caller's own; Touch::index is counted apart from them, from 0. The
    // two moves of one frame add up: from (10, 20) to (20, 10) is a delta of (10, -10), and 10 to
    // the right reads as 1 on the axis.
    Input::fingerDown(71, {100, 0});
    Input::fingerMove(70, {15, 20});
    Input::fingerMove(70, {20, 10});
    World::frame();
    ASSERT_EQ(Input::touches().size(), 2);
    EXPECT_EQ(Input::touches()[0].delta, Vector2(10, -10));
    EXPECT_EQ(Input::axis("Mouse X"), 1);
    EXPECT_FALSE(Input::isPressed(0));

    // The second finger stays, and is nobody's mouse. A third takes the number that is free again.
    Input::fingerUp(70, {20, 10});
    World::frame();
    EXPECT_TRUE(Input::isReleased(0));
    EXPECT_EQ(Input::touches()[0].phase, Touch::Phase::ended);
    EXPECT_EQ(Input::touches()[1].phase, Touch::Phase::stationary);
    World::frame();
    EXPECT_EQ(Input::touches().size(), 1);
    // The list keeps the order of arrival, so the new finger stands second although its index is
    // 0.
    Input::fingerDown(72, {0, 0});
    World::frame();
    EXPECT_EQ(Input::touches()[1].index, 0);
}

TEST(InputTest, TheLeftButtonIsAFinger) {
    Input::mouseMove({5, 5});
    Input::mouseDown(0);
    World::frame();
    EXPECT_EQ(touches(), "0 began " + Value(Vector2(5, 5)).toText() + "; ");
    Input::mouseMove({6, 5});
    // Button 1 counts as pressed but adds no touch. Button 3 is out of range and throws.
    Input::mouseDown(1);
    World::frame();
    EXPECT_EQ(touches(), "0 moved " + Value(Vector2(6, 5)).toText() + "; ");
    EXPECT_TRUE(Input::isPressed(1));
    EXPECT_THROW(Input::isHeld(3), ArgumentError);
}

TEST(InputTest, TheShortestTapIsSeen) {
    // Frame 1 takes the press and stops at the release. Frame 2 takes the release and stops at the
    // second press. Frame 3 takes that press and the Escape press, and frame 4 the Escape release.
    Input::mouseDown(0);
    Input::mouseUp(0);
    Input::mouseDown(0);
    Input::keyDown(Key::escape);
    Input::keyUp(Key::escape);
    World::frame();
    EXPECT_TRUE(Input::isPressed(0) && !Input::isReleased(0));
    World::frame();
    EXPECT_TRUE(Input::isReleased(0) && !Input::isPressed(0));
    EXPECT_FALSE(Input::isPressed(Key::escape));  // everything behind waits too
    World::frame();
    EXPECT_TRUE(Input::isPressed(0));
    EXPECT_TRUE(Input::isPressed(Key::escape));
    World::frame();
    EXPECT_TRUE(Input::isReleased(Key::escape) && !Input::isHeld(Key::escape));
}

TEST(InputTest, StrokesKeepTheirOrder) {
    Input::keyDown(Key::leftShift);
    Input::type("妳");
    Input::keyDown(Key::backspace);
    Input::keyDown(Key::backspace);  // held down, it repeats
    Input::type("a");
    World::frame();
    // Each stroke becomes its text, or its key code if it has none, with ^ while shift is down.
    // Shift is never let go, so all five carry the mark, its own stroke included. A repeated key
    // down is one more stroke and does not wait for another frame.
    std::string order;
    for (const Stroke& stroke : Input::strokes())
        order += (stroke.text.empty() ? std::to_string(static_cast<int>(stroke.key)) : stroke.text) +
                 (stroke.shift ? "^ " : " ");
    EXPECT_EQ(order, "304^ 妳^ 8^ 8^ a^ ");
    World::frame();
    EXPECT_TRUE(Input::strokes().empty());
    EXPECT_TRUE(Input::isHeld(Key::backspace) && !Input::isPressed(Key::backspace));
}

TEST(InputTest, LosingTheWindowLetsGoOfEverything) {
    Input::fingerDown(1, {1, 1});
    Input::keyDown(Key::a);
    // The presses are still queued, so the releases have to wait for the second frame. The touch
    // ends as canceled, not ended, which lets a listener tell a lost window from a lifted finger.
    Input::releaseAll();
    World::frame();
    EXPECT_TRUE(Input::isHeld(0) && Input::isHeld(Key::a));
    World::frame();
    EXPECT_TRUE(Input::isReleased(0) && Input::isReleased(Key::a));
    EXPECT_EQ(Input::touches()[0].phase, Touch::Phase::canceled);
    World::frame();
    EXPECT_TRUE(Input::touches().empty());
}

TEST(InputTest, KeysAreNamed) {
    EXPECT_EQ(keyNamed("Escape"), Key::escape);
    EXPECT_EQ(keyNamed("F9"), Key::f9);
    EXPECT_EQ(keyNamed("Z"), Key::z);
    EXPECT_EQ(keyNamed("Alpha9"), Key::digit9);
    // Names are matched by case, and an unknown one gives Key::none instead of an error.
    EXPECT_EQ(keyNamed("escape"), Key::none);
}

}  // namespace
}  // namespace dorvo
