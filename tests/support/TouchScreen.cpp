/*
 * Feeds one finger's touches to a canvas and runs the frames that handle them. Each press, move or
 * release is put into the input first and then followed by one frame, so tap() takes two frames
 * and drag() takes its steps and one more. Tests place images with box() and aim at points on the
 * screen.
 */
#include "support/TouchScreen.h"

#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/events/GraphicRaycaster.h"

namespace dorvo::testing {

TouchScreen::TouchScreen() {
    Clock::setStep(1 / 30.0);
    canvas = SceneObject::makeRect("canvas");
    canvas->add<Canvas>();
    canvas->add<GraphicRaycaster>();
}

void TouchScreen::TearDown() { canvas->destroyNow(); }

Ref<SceneObject> TouchScreen::box(const std::string& name, Rect place, const Ref<SceneObject>& parent) {
    Ref<SceneObject> object = SceneObject::makeRect(name, Ref<Transform>(&(parent ? parent : canvas)->transform()));
    object->add<Image>();
    Ref<RectTransform> rect = object->rectTransform();
    // With both anchors and the pivot at the parent's bottom left, the size delta is the plain
    // size and the anchored position is the corner itself.
    rect->setAnchorMin(Vector2(0));
    rect->setAnchorMax(Vector2(0));
    rect->setPivot(Vector2(0));
    rect->setSizeDelta({place.width, place.height});
    rect->setAnchoredPosition({place.x, place.y});
    return object;
}

void TouchScreen::press(Vector2 point) {
    Input::fingerDown(1, point);
    World::frame();
}
void TouchScreen::moveTo(Vector2 point) {
    Input::fingerMove(1, point);
    World::frame();
}
void TouchScreen::release(Vector2 point) {
    Input::fingerUp(1, point);
    World::frame();
}
void TouchScreen::tap(Vector2 point) {
    press(point);
    release(point);
}
void TouchScreen::drag(Vector2 from, Vector2 to, int steps) {
    press(from);
    // From 0 to 10 in 5 steps it visits 2, 4, 6, 8 and 10, so the last move lands on the goal.
    for (int step = 1; step <= steps; ++step) moveTo(from + (to - from) * (float(step) / steps));
}
void TouchScreen::frames(int count) {
    while (count-- > 0) World::frame();
}
bool TouchScreen::moves(int count) {
    frames(1);
    // A copy, to compare later frames with. A count of 3 draws this one and checks two more; with
    // 1 there is nothing to compare, and the answer is false.
    const std::vector<Color32> first = Screen::picture().pixels;
    bool hasMoved = false;
    while (--count > 0) frames(1), hasMoved |= Screen::picture().pixels != first;
    return hasMoved;
}

}  // namespace dorvo::testing
