#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"
#include "engine/tween/TweenPath.h"

namespace dorvo {

/// Leads its target through points of the world. Its tween is killed when it has completed, whatever `autoKill` says.
class DorvoAnimTweenPath : public DorvoAnimTweenBase, public TweenPath {
public:
    static void describe(ClassOf<DorvoAnimTweenPath>& it);
    DorvoAnimTweenPath(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    void play() override;
    void pause() override;
    void stop() override { pause(); }
    /// Backwards.
    void resume() override;
    void playForward();
    void onFinishHandle() override;
    Ref<Tween> InitAnimTween() override { return nullptr; }

    Callback<void()> onFinish;  // after "onCompleteEvent"
    // For the scripts.
    Color pathColor{1, 0, 0, 1};
    float delay = 2;
    bool assignForwardAndUp = false;
    Ref<Transform> lookAtTransform;

protected:
    void onEnd() override;
    bool isHeard() const override { return onFinish || DorvoAnimTweenBase::isHeard(); }
    void onTargetGone() override;

private:
    Ref<Tween> core;
};

}  // namespace dorvo
