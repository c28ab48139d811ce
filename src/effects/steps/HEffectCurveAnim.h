#pragma once
#include <vector>

#include "effects/steps/HEffectBase.h"
#include "engine/animation/Curve.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

/// What one curve of an `HEffectCurveAnim` moves. Copies of a template share it.
class HEffectCurveInfo : public Object {
public:
    static void describe(ClassOf<HEffectCurveInfo>& it);
    enum class PROPERTY_TYPE { POSITION, ROTATION, SCALE };

    PROPERTY_TYPE type = PROPERTY_TYPE::POSITION;
    bool worldSpace = false;
    Vector3 valueScale{0};  // how far where the curve is 1; for the scale, in parts of that at the start
    Ref<Curve> curve = create<Curve>();
};

/// Moves, turns and scales its object along curves. It adds only what has changed, so others may move the object too.
class HEffectCurveAnim : public HEffectBase {
public:
    static void describe(ClassOf<HEffectCurveAnim>& it);
    using Info = HEffectCurveInfo;

    void onCreated() override;

    std::vector<Ref<Info>> infos;
    float period = 1;  // seconds from 0 to 1 on the curves

protected:
    void prepare() override;
    void _Run(float runTime, float frameTime) override;
    void undo() override;

private:
    void noteOrigin();
    void add(const Info& info, Vector3 change);

    std::vector<Vector3> _beforeValues;  // what each info has added so far
    Vector3 startScale_{1};
    Vector3 _originPosition{0}, _originScale{1};
    Quaternion _originRotation{1, 0, 0, 0};
};

}  // namespace dorvo
