/*
 * Lets a model be moved by clips that are built one at a time, each curve going to the clip added
 * last.
 */
#pragma once
#include "effects/cutscenes/ObjectCurve.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// Moves a model through a cut-scene.
class ModelCurve : public ObjectCurve {
public:
    static void describe(ClassOf<ModelCurve>& it);

    void setModelClipData(float start, float end) { addClip(create<ModelData>(), start, end); }
    void setModelCurveData(std::int32_t type, const std::string& keys) { addCurve(type, keys); }
};

}  // namespace dorvo
