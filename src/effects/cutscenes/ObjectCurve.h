#pragma once
#include <vector>

#include "effects/cutscenes/CurveClip.h"
#include "engine/animation/Curve.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Base of the players that move an object through a cut-scene. Scripts describe the clips, then say the time in each
/// frame: nothing moves by itself.
class ObjectCurve : public Component {
public:
    static void describe(ClassOf<ObjectCurve>& it);

    /// Puts its object where the clip of that time has it. Between clips nothing changes.
    void play(float time);
    void pause() { Pause(); }
    // They only note it.
    void Play() { isPaused = false; }
    void Pause() { isPaused = true; }

    /// Adds keys to one of the loaded curves. Those that aren't five numbers are passed over.
    void SetData(CurveEnum type, const std::string& keys);
    void clearData();
    void setSegmentTime(float start, float end);
    /// Applies the loaded curves, unless the time is outside of the segment. One without keys gives 0.
    void PlayProgress(float time);
    void SetPlayPos(float time) { _timeValue = time; }

    void onStart() override { _timeValue = 0; }

    // Those of the clip that is loaded.
    Ref<Curve> _aniCurvePosX = noKeys(), _aniCurvePosY = noKeys(), _aniCurvePosZ = noKeys();
    Ref<Curve> _aniCurveEulerX = noKeys(), _aniCurveEulerY = noKeys(), _aniCurveEulerZ = noKeys();
    Ref<Curve> _aniCurveFov = noKeys();
    float _timeValue = 0;  // that was applied last
    bool isPaused = false;

protected:
    void setClips(std::vector<Ref<CurveClip>> clips);
    void addClip(const Ref<CurveClip>& clip, float start, float end);
    /// To the clip that was added last.
    void addCurve(std::int32_t type, const std::string& keys);
    /// Applies what else the loaded curves say.
    virtual void played(float time) {}

private:
    static Ref<Curve> noKeys() { return create<Curve>(std::vector<Curve::Key>()); }
    bool enterClipAt(float time);
    void load(const Ref<CurveClip>& clip);

    std::vector<Ref<CurveClip>> clips_;
    Ref<CurveClip> loaded_;
    float startTime = 0, endTime = 0;  // from when the loaded clip was entered to its end: no other is looked for there
    float _segStartTime = 0, _segEndTime = 0;
};

}  // namespace dorvo
