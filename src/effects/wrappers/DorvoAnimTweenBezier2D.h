#pragma once
#include "effects/wrappers/DorvoAnimTweenBase.h"

namespace dorvo {

class DorvoAnimTweenPath;

/// Leads its target along a curve through `p0`, `p1` and `p2`. Each run has a path of its own, by which it can be
/// paused.
class DorvoAnimTweenBezier2D : public DorvoAnimTweenBase {
public:
    static void describe(ClassOf<DorvoAnimTweenBezier2D>& it);
    DorvoAnimTweenBezier2D(const Ref<SceneObject>& target, float duration) : DorvoAnimTweenBase(target, duration) {}

    void play() override;
    void stop() override;
    void pause() override;
    void resume() override;
    Ref<Tween> InitAnimTween() override;
    void onFinishHandle() override;
    /// Does nothing: a run goes on to its end, and then nothing holds it any more.
    void Dispose() override {}

    Vector3 p0{0}, p1{0}, p2{0};
    Ref<DorvoAnimTweenPath> animTweenPath;
    // For the scripts.
    Vector3 p3{0};
    std::int32_t pointNum = 10;
};

}  // namespace dorvo
