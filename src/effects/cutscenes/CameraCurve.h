#pragma once
#include <vector>

#include "effects/cutscenes/ObjectCurve.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

class Camera;

/// Moves the camera on its object through a cut-scene. A clip without keys for the field of view leaves that alone.
class CameraCurve : public ObjectCurve {
public:
    static void describe(ClassOf<CameraCurve>& it);

    /// In place of all its clips.
    void setVyData(const std::vector<Ref<VYData>>& clips) { setClips({clips.begin(), clips.end()}); }
    void setVYClipData(float start, float end) { addClip(create<VYData>(), start, end); }
    void setVYCurveData(std::int32_t type, const std::string& keys) { addCurve(type, keys); }

protected:
    void played(float time) override;

private:
    Ref<Camera> cam;
    float fov = 0;  // as its curve had it last
};

}  // namespace dorvo
