#pragma once
#include "effects/tweens/TweenValues.h"

namespace dorvo {

class SceneObject;
class UITweener;

/// Base of the tweens that scripts and widgets make to animate one object:
///
///     local slide = DorvoTweenMove.New(object, 0.3)
///     slide.fromPoss, slide.toPoss, slide.methodType = "0,-200,0", "0,0,0", 2
///     slide:addEventListener("onCompleteEvent", onThere)
///     slide:play()
///
/// It is disposed of with the behaviour on its target.
class DorvoTweenBase : public TweenValues {
public:
    static void describe(ClassOf<DorvoTweenBase>& it);
    DorvoTweenBase(const Ref<SceneObject>& target, float duration) : TweenValues(target, duration) {}

    virtual void play();
    /// The target stays as it is.
    virtual void stop();
    virtual bool isRunning() { return isRunningBool; }
    /// Swaps its ends and plays.
    virtual void reverse();
    virtual void repeatTween();
    // Only moves can pause.
    virtual void pause() {}
    virtual void resume() {}
    /// Makes it follow the game's time scale.
    virtual void setUnscaledTime() { unscaledTime = false; }
    /// A run is over: sends "onCompleteEvent", then repeats if it is to.
    virtual void onFinishHandle();
    /// Whether a run that was just begun will come to an end.
    virtual bool willFinish() const { return true; }

    // For scripts that call them: no tween is ever listed, so none is stopped.
    static void addTween(const Ref<DorvoTweenBase>&) {}
    static void removeTween(const Ref<DorvoTweenBase>&) {}
    static void stopAllTweens();

    float delay = 0;
    std::int32_t methodType = 0;  // a `UITweener::Method`; any other number is linear
    std::int32_t tweenIndex = 0;  // its place in a queue
    bool unscaledTime = false;

protected:
    void onMade() override;
    void onEnd() override;
    /// Stops it and marks it as running. False, and nothing happens, when it is disabled or disposed of.
    bool beginRun();

    void resetTweenMethod(UITweener& tweener) const;
    /// From its beginning. One that would be over with its first step, inside the finish callbacks of another, takes it
    /// in the next frame: a finish in there is heard by nobody.
    void playFromStart(const Ref<UITweener>& tweener);
    void stopWaiting();
    // The finish callbacks of a tweener belong to the tween that drives it.
    void addFinish(const Ref<UITweener>& tweener);
    static void delFinish(const Ref<UITweener>& tweener);

    Ref<RunningRoutine> waiting_;  // for the frame in which it goes on

private:
    static Routine playNextFrame(Ref<DorvoTweenBase> self, Ref<UITweener> tweener);
};

}  // namespace dorvo
