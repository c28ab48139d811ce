#pragma once
#include "effects/tweeners/TweenPosition.h"
#include "effects/tweens/DrivingTween.h"

namespace dorvo {

/// Moves its target. With `fromAnchor` it is an entrance: after a moment the target slides in from an offset to where
/// it rests, and the ends, the easing and the delay don't count.
class DorvoTweenMove : public DrivingTween<TweenPosition> {
public:
    static void describe(ClassOf<DorvoTweenMove>& it);
    DorvoTweenMove(const Ref<SceneObject>& target, float duration) : DrivingTween(target, duration, Kind::move) {}

    void play() override;
    /// An entrance that is under way goes on to its place.
    void stop() override;
    void setUnscaledTime() override;
    void onFinishHandle() override;

    bool worldSpace = false;
    bool fromAnchor = false;
    std::int32_t offsetX = 0, offsetY = 0;
    Vector3 cacheCompPos{0};  // where it rests; zero: where the first entrance finds it

protected:
    void setUp(TweenPosition& tweener) override;

private:
    static Routine enterSoon(Ref<DorvoTweenMove> self);
    void enter();

    Ref<RunningRoutine> entering_;
};

}  // namespace dorvo
