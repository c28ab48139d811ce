/*
 * Draws a column of buttons, each tied to a function that makes one tween object ready to play. A
 * click first puts back what the last one has changed, then makes the new object, keeps it in
 * `playing_` and plays it. The makers read the target's present place, so they rely on that order.
 * Destroying the component puts the target back as well.
 */
#include "effects/wrappers/TestAnimTween.h"

#include "effects/wrappers/DorvoAnimTweenBezier2D.h"
#include "effects/wrappers/DorvoAnimTweenMove.h"
#include "effects/wrappers/DorvoAnimTweenPath.h"
#include "effects/wrappers/DorvoAnimTweenQueue.h"
#include "effects/wrappers/DorvoAnimTweenRotation.h"
#include "effects/wrappers/DorvoAnimTweenScale.h"
#include "effects/wrappers/DorvoAnimTweenShake.h"
#include "effects/wrappers/DorvoAnimTweenText.h"
#include "engine/drawing/Screen.h"
#include "engine/panels/Panel.h"

namespace dorvo {
namespace {

using Made = Ref<DorvoAnimTweenBase>;

template <class T>
Ref<T> oneSecond(const Ref<SceneObject>& object, Vector3 from, Vector3 to) {
    Ref<T> tween = create<T>(object, 1.0f);
    tween->setFromPos(from);
    tween->setToPos(to);
    return tween;
}

/// The place in the world that lies so far from the target, in its own units.
Vector3 beside(const TestAnimTween& test, float x, float y) { return test.target->transform().toWorld({x, y, 0}); }

Made localMove(const TestAnimTween& test) {
    Vector3 here = test.target->transform().localPosition();
    return oneSecond<DorvoAnimTweenMove>(test.target, here, here + Vector3(100, 0, 0));
}

Made worldMove(const TestAnimTween& test) {
    // The start and the end are places in the world, to suit `worldSpace`, and are reckoned from
    // where the target stands now.
    auto tween = oneSecond<DorvoAnimTweenMove>(test.target, beside(test, 0, 0), beside(test, 0, 100));
    tween->worldSpace = true;
    return tween;
}

Made scale(const TestAnimTween& test) { return oneSecond<DorvoAnimTweenScale>(test.target, Vector3(1), {2, 2, 1}); }
// 450 degrees are a full turn and a quarter, which shows that the rotation goes beyond 360.
Made rotation(const TestAnimTween& test) { return oneSecond<DorvoAnimTweenRotation>(test.target, {}, {0, 0, 450}); }

Made queue(const TestAnimTween& test) {
    // The length comes from what is appended, not from the 0 given here: three steps of 1 second,
    // each with 0.3 after it, make 3.9 seconds.
    auto all = create<DorvoAnimTweenQueue>(test.target, 0.0f);
    for (Made (*step)(const TestAnimTween&) : {localMove, scale, rotation}) {
        all->addChildTween(*step(test));
        all->AppendInterval(0.3f);
    }
    return all;
}

Made shake(const TestAnimTween& test) {
    // The second vector is the strength here, 20 on x and y and none on z, not a place to go to.
    auto tween = oneSecond<DorvoAnimTweenShake>(test.target, {}, {20, 20, 0});
    tween->vibrato = 10, tween->randomness = 90, tween->fadeOut = true;
    return tween;
}

Made typing(const TestAnimTween& test) {
    auto tween = create<DorvoAnimTweenText>(test.label, 1.0f);
    tween->textStr = "Typed with a <color=#e0508c>coloured</color> word";
    tween->richText = true;
    return tween;
}

Made path(const TestAnimTween& test) {
    auto tween = create<DorvoAnimTweenPath>(test.target, 2.0f);
    // A zigzag: the points lie at (25, 60), (50, 0), (75, 60) and so on up to (150, 0), seen from
    // the target.
    for (int i = 1; i <= 6; ++i) tween->waypoints.push_back(beside(test, i * 25.0f, i % 2 * 60.0f));
    return tween;
}

Made curve(const TestAnimTween& test) {
    auto tween = create<DorvoAnimTweenBezier2D>(test.target, 1.0f);
    // An arch to the left, from the target over (-60, 100) to (-120, 0).
    tween->p0 = beside(test, 0, 0), tween->p1 = beside(test, -60, 100), tween->p2 = beside(test, -120, 0);
    return tween;
}

constexpr std::pair<const char*, Made (*)(const TestAnimTween&)> buttons[] = {
    {"local move", localMove}, {"world move", worldMove}, {"scale", scale}, {"rotation", rotation}, {"queue", queue},
    {"shake", shake},          {"text", typing},          {"path", path},   {"curve", curve}};

}  // namespace

// Taken once, before any button has moved the target, so that each run can start from the same
// place.
void TestAnimTween::onStart() { rest_ = target->transform().localPosition(); }

void TestAnimTween::onUpdate() {
    Panel panel({Screen::width() - 130.0f, 10, 120, 0});
    for (auto [name, make] : buttons) {
        // The text is typed into `label`; the others need `target`. Without its object a button is
        // greyed.
        panel.greyed = !(make == typing ? label : target);
        if (!panel.button(name)) continue;
        // Must come before `make`: otherwise a second click on the local move would start at 100
        // and end at 200 from the resting place.
        putBack();
        playing_ = make(*this);
        playing_->play();
    }
}

void TestAnimTween::putBack() {
    Made last = std::exchange(playing_, nullptr);
    if (!last) return;
    // `Dispose` of the curve does nothing, so its path, which does the moving, has to be disposed
    // of here.
    if (auto bow = as<DorvoAnimTweenBezier2D>(last); bow && bow->animTweenPath) bow->animTweenPath->Dispose();
    last->Dispose();
    // The target may be gone by now, for instance when this is called on destruction.
    if (!target) return;
    target->transform().setLocalPosition(rest_);
    // Only the position was remembered. Angles and scale go to 0 and 1, whatever they were at the
    // start.
    target->transform().setLocalEulerAngles(Vector3(0));
    target->transform().setLocalScale(Vector3(1));
}

void TestAnimTween::describe(ClassOf<TestAnimTween>& it) {
    it.extends<Component>();
    it.alias("TestAnimTweenb");
    it.field("target", &TestAnimTween::target);
    it.field("label", &TestAnimTween::label);
    it.holds(&TestAnimTween::playing_);
}
DORVO_CLASS(TestAnimTween);

}  // namespace dorvo
