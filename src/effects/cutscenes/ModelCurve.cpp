/*
 * Gives scripts the two calls that build a model's cut-scene: a clip, then its curves.
 */
#include "effects/cutscenes/ModelCurve.h"

namespace dorvo {

void ModelCurve::describe(ClassOf<ModelCurve>& it) {
    it.extends<ObjectCurve>();
    it.operation("setModelClipData", &ModelCurve::setModelClipData);
    it.operation("setModelCurveData", &ModelCurve::setModelCurveData);
}
DORVO_CLASS(ModelCurve);

}  // namespace dorvo
