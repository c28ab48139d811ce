#pragma once
#include <vector>

#include "core/DorvoBehaviour.h"

namespace dorvo {

class Curve;

namespace AnimationOrTween {
enum class Direction { Reverse = -1, Toggle = 0, Forward = 1 };
}

/// Base of the tweeners: components that move one property of their object. Each frame a factor gets on from 0 to 1, or
/// back; it is eased, led through a curve and handed to `OnUpdate`. At the end of a single pass the tweener runs its
/// finish callbacks and disables itself.
///
///     Ref<TweenScale> grow = TweenScale::Begin(object, 0.3f, Vector3(1));
///     grow->SetOnFinished({this, &Card::onGrown});
///     grow->PlayForward();
class UITweener : public DorvoBehaviour {
public:
    static void describe(ClassOf<UITweener>& it);
    enum class Method { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut };
    enum class Style { Once, Loop, PingPong };
    struct Finish {
        Callback<void()> callback;
        bool oneShot = false;
    };

    /// The object's tweener of this class in group 0, or a new one, ready for a single pass forwards. None, with an
    /// error in the log, when the object takes none.
    template <class T>
    static Ref<T> Begin(const Ref<SceneObject>& object, float duration) {
        return as<T>(begin(classOf<T>(), object, duration));
    }
    /// The names from the root down, joined by backslashes.
    static std::string GetHierarchy(const Ref<SceneObject>& object);

    /// From where it is. The first step is taken at once.
    virtual void Play(bool forward);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    /// Shows the start of its direction; the delay counts again.
    void ResetToBeginning();
    void Toggle();
    /// Shows the property as it is at a factor.
    void Sample(float factor, bool isFinished);
    static float BounceLogic(float value);

    /// By how much the factor changes in a second; negative while it plays backwards.
    float amountPerDelta();
    float tweenFactor() const { return mFactor; }
    void setTweenFactor(float factor);
    AnimationOrTween::Direction direction();

    // A callback is listed once. A tweener that finishes inside the callbacks of another runs none of its own.
    void SetOnFinished(const Callback<void()>& callback, bool oneShot = false);
    void AddOnFinished(const Callback<void()>& callback, bool oneShot = false);
    void RemoveOnFinished(const Callback<void()>& callback);

    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}
    virtual void SetCurrentValueToEnd() {}
    /// For editors: one that hasn't started takes what its object shows for both ends.
    void Reset();

    void onStart() override;
    void onUpdate() override;
    void onDisabled() override { mStarted = isMoving_ = false; }

    static Ref<UITweener> current;  // whose finish callbacks are running
    std::vector<Finish> onFinished;
    Ref<SceneObject> eventReceiver;  // its operation `callWhenFinished` is called with the tweener
    std::string callWhenFinished;
    std::int32_t tweenGroup = 0;
    Method method = Method::Linear;
    Style style = Style::Once;
    bool ignoreTimeScale = false;
    bool steeperCurves = false;
    float delay = 0, duration = 1;
    Ref<Curve> animationCurve;  // after the easing; none rises evenly from 0 to 1

protected:
    /// Writes the property. A curve may lead the factor outside of 0 to 1.
    virtual void OnUpdate(float factor, bool isFinished) = 0;
    /// The last step of each `Begin`: without a duration it is at its end at once, and runs no callbacks.
    void jumpIfInstant();
    /// The component that holds the property; it is looked up again when it is gone. Fails when the object has none.
    template <class C>
    C& holder() {
        if (!holder_) [[unlikely]]
            findHolder(classOf<C>);
        return static_cast<C&>(*holder_.behind());
    }
    /// Before a `Begin`: a tweener that was added in vain would fail in every frame.
    template <class C>
    static void require(const Ref<SceneObject>& object, const char* complaint) {
        if (object && !object->get<C>()) throw NullReference(complaint);
    }

private:
    static Ref<UITweener> begin(const ClassInfo& info, const Ref<SceneObject>& object, float duration);
    float frameTime() const;
    void step();
    void turnAround();
    void finish();
    bool tellFinished();
    void findHolder(const ClassInfo& (*kind)());
    float eased(float value) const;
    float shaped(float value) const;

    std::vector<Finish> mTemp;  // the callbacks that are being run
    // What each frame reads lies together, with the values of the subclass right behind it.
    bool mStarted = false;   // the delay counts
    bool isMoving_ = false;  // the delay is over, and it has a duration
    float mDuration = 0;     // for which the amount was worked out
    float mAmountPerDelta = 1000;
    float mFactor = 0;
    double mStartTime = 0;
    Ref<Component> holder_;
};

}  // namespace dorvo
