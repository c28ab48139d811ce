#pragma once
#include "effects/tweens/DorvoTweenBase.h"

namespace dorvo {

class TimerData;

/// A tween that counts frames and sets a widget's value itself, in the timers' pass. Its timer has the name of its
/// class for a label.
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

    std::int64_t total_frame = 0;  // that have run

private:
    void onFrame(const Arguments&) { step(); }
    void stopStepping();

    std::int32_t frame_n = 0;  // the id of its frame listener
    Ref<TimerData> timer_;     // and its record: the id is dead once somebody has removed all timers of its label
};

}  // namespace dorvo
