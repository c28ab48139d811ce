/*
 * Drives a camera's field of view from a curve; the camera is looked up at the first play and
 * kept.
 */
#include "effects/cutscenes/CameraCurve.h"

#include "engine/drawing/Camera.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void CameraCurve::played(float time) {
    if (!cam) cam = sceneObject().get<Camera>();
    if (!cam) return;
    fov = _aniCurveFov->at(time);
    // A value of 0 or less leaves the camera as it is, though `fov` still takes it.
    if (fov > 0) cam->fieldOfView = fov;
}

void CameraCurve::describe(ClassOf<CameraCurve>& it) {
    it.extends<ObjectCurve>();
    it.operation("setVyData", &CameraCurve::setVyData);
    it.operation("setVYClipData", &CameraCurve::setVYClipData);
    it.operation("setVYCurveData", &CameraCurve::setVYCurveData);
    it.holds(&CameraCurve::cam);
}
DORVO_CLASS(CameraCurve);

}  // namespace dorvo
