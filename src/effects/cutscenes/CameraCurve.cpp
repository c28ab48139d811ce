#include "effects/cutscenes/CameraCurve.h"

#include "engine/drawing/Camera.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void CameraCurve::setVyData(const std::vector<Ref<VYData>>& clips) {
    clips_.assign(clips.begin(), clips.end());
    clearData();
}

void CameraCurve::played(float time) {
    if (!cam) cam = sceneObject().get<Camera>();
    float fov = valueOf(CurveEnum::fov, time);
    if (cam && fov > 0) cam->fieldOfView = fov;
}

void CameraCurve::describe(ClassOf<CameraCurve>& it) {
    it.extends<ObjectCurve>();
    it.operation("setVyData", &CameraCurve::setVyData);
    it.operation("setVYClipData", &CameraCurve::setVYClipData);
    it.operation("setVYCurveData", &CameraCurve::addCurve);
    it.holds(&CameraCurve::cam);
}
DORVO_CLASS(CameraCurve);

}  // namespace dorvo
