/*
 * Moves a factor between 0 and 1 at a signed speed and hands it, eased, to the subclass's
 * OnUpdate. onUpdate has a short path for frames strictly between the ends; the start, the delay,
 * wrapping and finishing go through step(). The control methods work on the same factor and speed,
 * so they can turn a running tweener round. finish() shows the last value, runs the callbacks
 * unless those of another tweener are running, and then disables the tweener if it is still at its
 * end.
 */
#include "effects/tweeners/UITweener.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

#include "engine/animation/Curve.h"
#include "engine/object/Finite.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace dorvo {

constinit Ref<UITweener> UITweener::current;

Ref<UITweener> UITweener::begin(const ClassInfo& info, const Ref<SceneObject>& object, float duration) {
    Ref<UITweener> tweener;
    if (object) {
        for (const Ref<Component>& one : object->getAll(info))
            if (!tweener && as<UITweener>(one)->tweenGroup == 0) tweener = as<UITweener>(one);
        if (!tweener) tweener = as<UITweener>(object->add(info));
    }
    if (!tweener) {
        LogError("Unable to add " + info.name + " to " + GetHierarchy(object), object);
        return nullptr;
    }
    // Only part of a reused tweener is reset: its finish callbacks, delay, method and choice of
    // clock stay as they were, so a caller that needs others must set them.
    tweener->mStarted = tweener->isMoving_ = false;
    tweener->duration = finite(duration, "duration");
    tweener->mFactor = 0;
    // A reused tweener may have been left playing backwards. The new duration has to be set before
    // this call, which works out the speed from it.
    tweener->mAmountPerDelta = std::abs(tweener->amountPerDelta());
    tweener->style = Style::Once;
    tweener->animationCurve = nullptr;
    tweener->eventReceiver = nullptr;
    tweener->callWhenFinished.clear();
    tweener->setEnabled(true);
    return tweener;
}

void UITweener::jumpIfInstant() {
    if (duration > 0) return;
    Sample(1, true);
    setEnabled(false);
}

// Called by holder() when the remembered component is missing. It throws rather than return
// without one, because holder() dereferences the result right away.
void UITweener::findHolder(const ClassInfo& (*kind)()) {
    holder_ = sceneObject().get(kind());
    if (!holder_) throw NullReference(sceneObject().name() + " has no " + kind().name);
}

// Climbs to the root by recursion and adds the names on the way back, as in "Root\Panel\Icon". No
// object gives an empty string, which lets begin() log a missing one.
std::string UITweener::GetHierarchy(const Ref<SceneObject>& object) {
    if (!object) return "";
    Ref<Transform> parent = object->transform().parent();
    return parent ? GetHierarchy(parent->owner()) + "\\" + object->name() : object->name();
}

// Control -------------------------------------------------------------------------------------------------------------

float UITweener::amountPerDelta() {
    // The speed is worked out again only when the duration has changed, and keeps its sign, so a
    // new duration doesn't turn the tweener round.
    if (mDuration != duration) {
        mDuration = duration;
        // 0.5 seconds give 2 per second. The limit keeps a tiny duration from giving infinity,
        // which times a frame of 0 seconds would be no number.
        float amount = duration > 0 ? std::min(1 / duration, std::numeric_limits<float>::max()) : 1000;
        mAmountPerDelta = mAmountPerDelta < 0 ? -amount : amount;
    }
    return mAmountPerDelta;
}

// Only stores the factor; the property changes with the next step or Sample.
void UITweener::setTweenFactor(float factor) { mFactor = std::clamp(finite(factor, "tweenFactor"), 0.0f, 1.0f); }

AnimationOrTween::Direction UITweener::direction() {
    return amountPerDelta() < 0 ? AnimationOrTween::Direction::Reverse : AnimationOrTween::Direction::Forward;
}

void UITweener::Play(bool forward) {
    mAmountPerDelta = std::abs(amountPerDelta()) * (forward ? 1 : -1);
    setEnabled(true);
    step();
}

void UITweener::ResetToBeginning() {
    mStarted = isMoving_ = false;
    // Playing backwards starts at 1, so the direction has to be chosen before the reset.
    mFactor = amountPerDelta() < 0 ? 1 : 0;
    Sample(mFactor, false);
}

void UITweener::Toggle() {
    // Anywhere above 0 it turns round; at 0 it can only go forwards, whatever the direction was.
    mAmountPerDelta = mFactor > 0 ? -amountPerDelta() : std::abs(amountPerDelta());
    setEnabled(true);
}

void UITweener::Reset() {
    if (mStarted) return;
    SetStartToCurrentValue();
    SetEndToCurrentValue();
}

// Frames --------------------------------------------------------------------------------------------------------------

void UITweener::onStart() {
    DorvoBehaviour::onStart();
    step();
}

inline float UITweener::frameTime() const {
    return static_cast<float>(ignoreTimeScale ? Clock::realDelta() : Clock::delta());
}

void UITweener::onUpdate() {
    const float seconds = frameTime();
    // Uses the stored speed directly, which holds only because the test below also demands an
    // unchanged duration. If the test fails, this sum is dropped, and step() adds the frame's time
    // itself.
    const float factor = mFactor + mAmountPerDelta * seconds;
    // Nearly every frame: it is somewhere between its ends.
    if (isMoving_ && factor > 0 && factor < 1 && mDuration == duration && !isDying()) [[likely]]
        return OnUpdate(shaped(mFactor = factor), false);
    step();
}

void UITweener::step() {
    if (isDying()) return;
    double now = ignoreTimeScale ? Clock::realTime() : Clock::time();
    // The start time is fixed once per run, on the clock that the tweener follows. Disabling or
    // resetting clears mStarted, and the delay then counts anew.
    if (!std::exchange(mStarted, true)) mStartTime = now + delay;
    if (now < mStartTime) return;
    // Opens the short path in onUpdate, which checks neither the delay nor a missing duration.
    isMoving_ = duration != 0;
    mFactor += amountPerDelta() * frameTime();
    if (style == Style::Loop) {
        // Keeps what went beyond the end, so that the loop doesn't lose time: 1.25 goes on at
        // 0.25.
        if (mFactor > 1) mFactor -= std::floor(mFactor);
    } else if (style == Style::PingPong) {
        if (mFactor > 1 || mFactor < 0) turnAround();
    } else if (duration == 0 || mFactor > 1 || mFactor < 0) {
        // A factor of exactly 1 or 0 is not yet over: it is shown as an ordinary step, and the
        // finish comes once the factor passes the end.
        return finish();
    }
    Sample(mFactor, false);
}

void UITweener::turnAround() {
    // What went beyond an end is walked back from it: 1.25 becomes 0.75 and -0.25 becomes 0.25,
    // each with the speed reversed.
    float beyond = std::abs(mFactor) - std::floor(std::abs(mFactor));
    mFactor = mFactor > 1 ? 1 - beyond : beyond;
    mAmountPerDelta = -mAmountPerDelta;
}

void UITweener::finish() {
    // Without a duration it is at its end also where no time has passed: before the first frame, or in a pause.
    mFactor = duration == 0 ? (mAmountPerDelta < 0 ? 0.0f : 1.0f) : std::clamp(mFactor, 0.0f, 1.0f);
    Sample(mFactor, true);
    // False means that the tweener is gone, so nothing of it may be touched after this.
    if (!current && !tellFinished()) return;
    // A callback may have reset or reversed it. Played back from 1, its speed is negative and its
    // end is 0, so it stays enabled.
    if (duration == 0 || mFactor == (mAmountPerDelta > 0 ? 1 : 0)) setEnabled(false);
}

/// False when a callback has destroyed it.
bool UITweener::tellFinished() {
    // The destructor clears current on every way out, also by an exception; were it left set, no
    // tweener would run its callbacks again.
    struct Telling {
        explicit Telling(UITweener* tweener) { current = tweener; }
        ~Telling() { current = nullptr; }
    } telling(this);

    // Moved out first, so that callbacks added meanwhile wait for the next finish instead of
    // running in this one.
    mTemp = std::exchange(onFinished, {});
    // Loops over a copy, because a callback may call RemoveOnFinished, which erases from mTemp.
    // The search below skips those that were removed before their turn.
    for (const Finish& entry : std::vector(mTemp)) {
        bool isListed = std::ranges::any_of(mTemp, [&](const Finish& one) { return one.callback == entry.callback; });
        if (isListed) World::guard("onFinished", this, [&] { entry.callback(); });
    }
    std::vector<Finish> told = std::exchange(mTemp, {});
    if (isDestroyed()) {
        LogWarning("补间 回调中 被删除");
        return false;
    }
    // Lasting callbacks go back behind those added meanwhile; one that was added again itself is
    // not doubled.
    for (const Finish& entry : told)
        if (!entry.oneShot) AddOnFinished(entry.callback);
    if (eventReceiver && !callWhenFinished.empty()) eventReceiver->send(callWhenFinished, {Value(this)});
    return !isDestroyed();
}

void UITweener::SetOnFinished(const Callback<void()>& callback, bool oneShot) {
    onFinished.clear();
    AddOnFinished(callback, oneShot);
}

void UITweener::AddOnFinished(const Callback<void()>& callback, bool oneShot) {
    // Adding a listed callback again changes nothing, not even its oneShot.
    if (callback && std::ranges::none_of(onFinished, [&](const Finish& one) { return one.callback == callback; }))
        onFinished.push_back({callback, oneShot});
}

void UITweener::RemoveOnFinished(const Callback<void()>& callback) {
    for (std::vector<Finish>* list : {&onFinished, &mTemp})
        std::erase_if(*list, [&](const Finish& one) { return one.callback == callback; });
}

// Easing --------------------------------------------------------------------------------------------------------------

void UITweener::Sample(float factor, bool isFinished) { OnUpdate(shaped(std::clamp(factor, 0.0f, 1.0f)), isFinished); }

// The easing comes first, so the curve is read at the eased value, not at the plain factor.
inline float UITweener::shaped(float value) const {
    value = eased(value);
    return animationCurve ? animationCurve->at(value) : value;
}

inline float UITweener::eased(float value) const {
    constexpr float quarter = std::numbers::pi_v<float> / 2, turn = 4 * quarter;
    switch (method) {
        case Method::Linear: break;
        // Halfway this gives about 0.29, or 0.09 when steeper.
        case Method::EaseIn: value = 1 - std::sin(quarter * (1 - value)); return steeperCurves ? value * value : value;
        case Method::EaseOut:
            value = std::sin(quarter * value);
            return steeperCurves ? 1 - (1 - value) * (1 - value) : value;
        case Method::EaseInOut: {
            // Slow at both ends: 0.25 gives about 0.09, and the steeper form, which squares the
            // distance to the nearer end, about 0.017.
            value -= std::sin(turn * value) / turn;
            float fromMiddle = 2 * value - 1, rest = 1 - std::abs(fromMiddle);
            return steeperCurves ? std::copysign(1 - rest * rest, fromMiddle) * 0.5f + 0.5f : value;
        }
        case Method::BounceIn: return std::min(BounceLogic(value), 1.0f);  // its arcs end a little too high
        // The same arcs turned about the middle: 0.1 is looked up at 0.9 and the result taken from
        // 1.
        case Method::BounceOut: return 1 - std::min(BounceLogic(1 - value), 1.0f);
    }
    return value;
}

// Four parabolas, each with a higher lowest point than the one before: 0.5 falls in the second and
// gives about 0.77. At 1 the last one comes back to about 1.
float UITweener::BounceLogic(float value) {
    auto arc = [&](float middle, float lowest) { return 7.5625f * (value - middle) * (value - middle) + lowest; };
    if (value < 0.363636f) return 7.5685f * value * value;
    if (value < 0.727272f) return arc(0.545454f, 0.75f);
    if (value < 0.90909f) return arc(0.818181f, 0.9375f);
    return arc(0.9545454f, 0.984375f);
}

void UITweener::describe(ClassOf<UITweener>& it) {
    it.extends<DorvoBehaviour>();
    it.field("method", &UITweener::method);
    it.field("style", &UITweener::style);
    it.field("animationCurve", &UITweener::animationCurve);
    it.field("ignoreTimeScale", &UITweener::ignoreTimeScale);
    it.field("delay", &UITweener::delay);
    it.field("duration", &UITweener::duration);
    it.field("steeperCurves", &UITweener::steeperCurves);
    it.field("tweenGroup", &UITweener::tweenGroup);
    it.field("eventReceiver", &UITweener::eventReceiver);
    it.field("callWhenFinished", &UITweener::callWhenFinished);
    it.property("tweenFactor", &UITweener::tweenFactor, &UITweener::setTweenFactor);
    it.operation("Play", &UITweener::Play);
    it.operation("PlayForward", &UITweener::PlayForward);
    it.operation("PlayReverse", &UITweener::PlayReverse);
    it.operation("ResetToBeginning", &UITweener::ResetToBeginning);
    it.operation("Toggle", &UITweener::Toggle);
    it.operation("Sample", &UITweener::Sample);
    it.holds(&UITweener::onFinished, &UITweener::mTemp, &UITweener::holder_);
}
DORVO_CLASS(UITweener);

}  // namespace dorvo
