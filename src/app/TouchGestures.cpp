/*
 * Follows one or two fingers from frame to frame and sends their slides as app events. `update()`
 * first resets the starting points if the set of fingers has changed, then hands over to the
 * handler for one or for two fingers; with three or more nothing is sent. Both handlers get their
 * slides from `takeSlide()`, which moves the starting point on with each slide it reports.
 */
#include "app/TouchGestures.h"

#include <algorithm>

#include "core/DorvoBehaviour.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "engine/input/Input.h"
#include "ui/DorvoInputManager.h"

namespace dorvo {
namespace {

using Dir = DorvoInputManager::Dir;

constexpr float deadZone = 0.1f;  // pixels

/// The main direction of a slide; one right on a diagonal counts as downwards.
std::int32_t directionOf(Vector2 slide) {
    // All comparisons are strict, so a diagonal falls through to the end: (5, 2) is Right, but (3,
    // 3) fails every test and becomes Bottom.
    if (slide.y < slide.x && slide.y > -slide.x) return Dir::Right;
    if (slide.y > slide.x && slide.y < -slide.x) return Dir::Left;
    if (slide.y > -slide.x && slide.y > slide.x) return Dir::Top;
    return Dir::Bottom;
}

bool hasBegun(const Touch& touch) { return touch.phase == Touch::Phase::began; }
// Relies on the order of the enum: every phase from `ended` on counts as lifted.
bool isDown(const Touch& touch) { return touch.phase < Touch::Phase::ended; }

void tracePhase(const char* step, std::int32_t index, Vector2 start) {
    const Touch& touch = Input::touches()[index];
    const char* phase = hasBegun(touch) ? " began" : !isDown(touch) ? " ended" : nullptr;
    // Movement is traced only for the first of two fingers.
    if (touch.phase == Touch::Phase::moved && index == 0 && Input::touches().size() == 2) phase = " Moved";
    if (phase) DorvoDebug::Log(step + std::to_string(index) + phase, start, touch.position, isDown(touch));
}

}  // namespace

void TouchGestures::update(bool slidesWanted) {
    const std::vector<Touch>& touches = Input::touches();
    // Fingers never land or leave together, and those that stay move up in the list.
    if (std::exchange(fingers_, touches.size()) != touches.size() || std::ranges::any_of(touches, hasBegun))
        startWays();
    // `startWays()` comes before this, because indexes shift: when finger 0 lifts, finger 1 takes
    // its place in the list and would otherwise seem to jump from the other's starting point.
    if (fingers_ == 1) oneFingerTouchUpdate(slidesWanted);
    if (fingers_ == 2) twoFingerTouchUpdate(slidesWanted);
}

void TouchGestures::startWays() {
    for (std::size_t i = 0; i < std::min(fingers_, std::size(starts_)); ++i) starts_[i] = Input::touches()[i].position;
}

/// The way of a finger, once it is longer than a tremble. The next one begins where it ends.
TouchGestures::Slide TouchGestures::takeSlide(std::int32_t index) {
    Vector2 position = Input::touches()[index].position, way = position - starts_[index];
    // The start stays put here, so slow movement adds up: from x = 100, a step to 100.05 reports
    // nothing, and the next to 100.15 reports a way of 0.15.
    if (std::abs(way.x) <= deadZone && std::abs(way.y) <= deadZone) return {};
    starts_[index] = position;
    return {directionOf(way), way};
}

void TouchGestures::oneFingerTouchUpdate(bool slidesWanted) {
    // Copied because `takeSlide()` overwrites `starts_[0]`, and the log below shows both ends.
    Vector2 start = starts_[0];
    tracePhase("pvd oneFingerTouchUpdate touch ", 0, start);
    if (!slidesWanted || !isDown(Input::touches()[0])) return;
    Slide slide = takeSlide(0);
    if (!slide.direction) return;
    DorvoDebug::Log("--- touchmove", slide.direction);
    DorvoDebug::Log("pvd oneFingerTouchUpdate touch 0 send", start, starts_[0]);
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(DorvoEventEnum::touchMoveEvent, slide.direction, slide.way));
}

void TouchGestures::twoFingerTouchUpdate(bool slidesWanted) {
    for (std::int32_t index : {0, 1}) tracePhase("pvd twoFingerTouchUpdate touch ", index, starts_[index]);
    Slide first = checkTwoTouchMoveDorvoEvent(0, slidesWanted), second = checkTwoTouchMoveDorvoEvent(1, slidesWanted);
    Vector2 a = Input::touches()[0].position, b = Input::touches()[1].position;
    DorvoDebug::Log("pvd sendTwoTouchMoveDorvoEvent ", a, first.direction, first.way, b, second.direction, second.way);
    // Sent even if both fingers rest; direction 0 then tells the receiver that only the positions
    // count. The first finger's values come before the second's, each as position, direction, way.
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::twoTouchMoveEvent, a, first.direction);
    event->data3 = first.way;
    event->data4 = b;
    event->data5 = second.direction;
    event->data6 = second.way;
    DorvoBehaviour::sendAppEvent(event);
}

TouchGestures::Slide TouchGestures::checkTwoTouchMoveDorvoEvent(std::int32_t index, bool slidesWanted) {
    const Touch& touch = Input::touches()[index];
    // The starting point isn't moved here, so the way made meanwhile is part of the next slide.
    if (!slidesWanted || !isDown(touch)) {
        DorvoDebug::Log("pvd checkTwoTouchMoveDorvoEvent not send ", index, isDown(touch), slidesWanted);
        return {};
    }
    Slide slide = takeSlide(index);
    if (!slide.direction) DorvoDebug::Log("pvd checkTwoTouchMoveDorvoEvent ", index, starts_[index], touch.position);
    return slide;
}

}  // namespace dorvo
