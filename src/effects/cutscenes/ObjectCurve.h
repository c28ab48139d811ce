#pragma once
#include <map>
#include <vector>

#include "effects/cutscenes/CurveClip.h"
#include "engine/scene/Component.h"

namespace dorvo {

class Curve;

/// Base of the players that move an object through a cut-scene. Scripts describe the clips, then say the time in each
/// frame: nothing moves by itself.
class ObjectCurve : public Component {
public:
    static void describe(ClassOf<ObjectCurve>& it);
    ObjectCurve() { clearData(); }

    /// Puts its object where the clip of that time has it. Between clips nothing changes.
    void play(float time);
    void pause() { isPaused = true; }
    void addClip(const Ref<CurveClip>& clip, float start, float end);
    /// To the clip that was added last.
    void addCurve(std::int32_t type, const std::string& keys);

    /// Adds keys to one of the loaded curves. Those that aren't five numbers are passed over.
    void SetData(CurveEnum type, const std::string& keys);
    void clearData();
    void setSegmentTime(float start, float end);
    /// Applies the loaded curves, unless the time is outside of the segment. One without keys gives 0.
    void PlayProgress(float time);
    void SetPlayPos(float time) { _timeValue = time; }

    float _timeValue = 0;  // that was applied last
    bool isPaused = false;

protected:
    /// Applies what else the loaded curves say.
    virtual void played(float time) {}
    float valueOf(CurveEnum type, float time) const;

    std::vector<Ref<CurveClip>> clips_;
    Ref<CurveClip> loaded_;

private:
    void load(const Ref<CurveClip>& clip);

    std::map<CurveEnum, Ref<Curve>> curves_;
    float _segStartTime = 0, _segEndTime = 0;
};

}  // namespace dorvo
