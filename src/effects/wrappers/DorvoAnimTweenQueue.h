#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"

namespace dorvo {

class TweenSequence;

/// Plays the tweens of others on one time line, with pauses and calls in between.
class DorvoAnimTweenQueue : public DorvoAnimTweenBase {
public:
    static void describe(ClassOf<DorvoAnimTweenQueue>& it);
    DorvoAnimTweenQueue(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    /// One that has completed begins again, unless `autoKill` has ended it.
    void play() override;
    void playForward();
    void pause() override;
    /// Backwards.
    void resume() override;
    void onFinishHandle() override { sendComplete(); }

    void Append(const Ref<Tween>& tween);
    /// Has it build a new tween.
    void addChildTween(DorvoAnimTweenBase& child) { Append(child.GetTween()); }

    Ref<TweenSequence> mySequence;

protected:
    void onMade() override;
    void onEnd() override;
};

}  // namespace dorvo
