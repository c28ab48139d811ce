#pragma once
#include "effects/tweens/DorvoTweenBase.h"

namespace dorvo {

/// A tween that counts frames and sets a widget's value itself, in the timers' pass.
class SteppedTween : public DorvoTweenBase {
public:
    static void describe(ClassOf<SteppedTween>& it);

    void stop() override;
    void setUnscaledTime() override;
    void onFinishHandle() override;
    /// After `play`: goes on as if so many seconds had passed.
    void setPassTime(std::int32_t seconds);

protected:
    using DorvoTweenBase::DorvoTweenBase;

    void startStepping();
    /// Counts a frame, and finishes or shows it.
    virtual void step();
    /// Shows how far it has come, short of its end.
    virtual void showFrame() = 0;
    virtual void showEnd() = 0;

    float framesInAll() const;
    /// Between the x of its ends, by the frames that have run.
    float valueNow();

    std::int64_t framesRun = 0;

private:
    void onFrame(const Arguments&) { step(); }
    void stopStepping();

    std::int32_t listener_ = 0;
};

}  // namespace dorvo
