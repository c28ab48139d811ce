#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"
#include "engine/tween/TweenSequence.h"

namespace dorvo {

/// Plays the tweens of others on one time line, with pauses and calls in between.
class DorvoAnimTweenQueue : public DorvoAnimTweenBase {
public:
    static void describe(ClassOf<DorvoAnimTweenQueue>& it);
    DorvoAnimTweenQueue(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    /// One that has completed begins again, unless `autoKill` has ended it.
    void play() override;
    void playForward();
    void pause() override;
    void stop() override { pause(); }
    /// Backwards.
    void resume() override;
    void onFinishHandle() override { sendComplete(); }

    void Append(const Ref<Tween>& tween);
    /// Has it build a new tween.
    void addChildTween(DorvoAnimTweenBase& child) { Append(child.GetTween()); }
    void Join(const Ref<Tween>& tween) { mySequence->join(tween); }
    /// The tween that it has built last. A new one needs `GetTween()` first.
    void joinChildTween(DorvoAnimTweenBase& child);
    void Insert(float at, const Ref<Tween>& tween) { mySequence->insert(at, tween); }
    void Prepend(const Ref<Tween>& tween) { mySequence->prepend(tween); }
    void AppendCallback(const Callback<void()>& call) { mySequence->appendCallback(call); }
    void InsertCallback(float at, const Callback<void()>& call) { mySequence->insertCallback(at, call); }
    void PrependCallback(const Callback<void()>& call) { mySequence->prependCallback(call); }
    void AppendInterval(float seconds) { mySequence->appendInterval(seconds); }
    void PrependInterval(float seconds) { mySequence->prependInterval(seconds); }

    Ref<TweenSequence> mySequence;

protected:
    void onMade() override;
    void onEnd() override;
    void onTargetGone() override;

private:
    bool begin();
};

}  // namespace dorvo
