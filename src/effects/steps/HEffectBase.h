#pragma once
#include <algorithm>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

/// Base of the steps of which artists build effects. A step waits its delay, animates its object for its duration, and
/// then deactivates that object. An `HEffectReseter` above it lets it begin again.
class HEffectBase : public Component {
public:
    static void describe(ClassOf<HEffectBase>& it);

    /// Back to before its delay.
    void Restore();
    virtual void Pause() { _isPause = true; }
    virtual void Resume() { _isPause = false; }
    float RunTime() const { return std::max(0.0f, _timer - delay); }
    static float FrameTime();

    void onStart() final;
    void onUpdate() final;

    float delay = 0;
    float duration = -1;  // below 0: for ever

protected:
    /// Notes how its object is at the start.
    virtual void prepare() {}
    virtual void _Run(float runTime, float frameTime) {}
    /// Puts that back. It is never called before `prepare`.
    virtual void undo() {}
    /// A colour with some channels of another: red, green, blue, alpha.
    static Color mix(Color color, const Color& other, const std::vector<bool>& which);

    float _timer = 0;  // since it was restored
    bool _isPause = false;
    bool _hasRun = false;  // since then

private:
    bool isPrepared_ = false;
};

}  // namespace dorvo
