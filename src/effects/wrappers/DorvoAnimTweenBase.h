#pragma once
#include <vector>

#include "effects/tweens/TweenValues.h"
#include "engine/tween/Ease.h"
#include "engine/tween/TweenAnimation.h"

namespace dorvo {

/// Base of the tween objects that stand on the engine's tweens, with their eases, loops and sequences. They are used
/// like a `DorvoTweenBase`, but aren't disposed of with their target: they only fall silent. One that runs lives on
/// when nobody holds it, and one that somebody may still hear lives as long as its target.
class DorvoAnimTweenBase : public TweenValues {
public:
    static void describe(ClassOf<DorvoAnimTweenBase>& it);
    DorvoAnimTweenBase(const Ref<SceneObject>& target, float duration);
    ~DorvoAnimTweenBase() override;

    virtual void play();
    virtual void stop();
    virtual void pause();
    /// From the beginning.
    virtual void resume();
    /// They can't run backwards by it, so `repeatTeverseBool` changes nothing.
    virtual void reverse() {}
    void repeatTween();
    virtual void setUnscaledTime() { unscaledTime = false; }
    virtual void onFinishHandle();

    /// Puts the target at its start and builds a new tween.
    virtual Ref<Tween> InitAnimTween();
    virtual Ref<Tween> GetTween();
    static void resetTweenMethod(const Ref<TweenAnimation>& animation);

    bool autoKill() const { return _autoKill; }
    void setAutoKill(bool kills);

    // Those that scripts want to stop all at once.
    static void addAnimTween(const Ref<TweenAnimation>& animation);
    static void removeAnimTween(const Ref<TweenAnimation>& animation);
    static void stopAllAnimTweens();

    Ref<TweenAnimation> animTween;  // its own, on the target
    Ease easeType = Ease::outQuad;
    std::int32_t loopNum = 1;
    bool autoPlay = true;
    Callback<void()> OnCompleteHandler;  // a subclass has `onFinishHandle` called in its place
    // For the scripts.
    bool unscaledTime = true, isPlayForward = false, fromAnchor = false;
    Ref<Component> component;

protected:
    void onEnd() override;
    virtual bool isHeard() const { return eventDis || OnCompleteHandler; }
    /// Nobody hears it any more.
    virtual void onTargetGone();
    // Its target holds it while it may run, and then for as long as somebody may hear it.
    void holdOn();
    void letGo();
    /// What a subclass's `InitAnimTween` ends with.
    Ref<Tween> build(TweenAnimation::Kind kind);

private:
    friend class DorvoAnimTweenQueue;
    static std::vector<Ref<TweenAnimation>> playingTweens;
    bool isTweenShared_ = false;  // others may start its tween again
    bool _autoKill = false;
};

}  // namespace dorvo
