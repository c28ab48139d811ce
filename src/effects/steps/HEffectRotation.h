#pragma once
#include "effects/steps/HEffectBase.h"
#include "engine/animation/Curve.h"

namespace dorvo {

/// Spins its object. When the effect begins again, it spins on from where it is.
class HEffectRotation : public HEffectBase {
public:
    static void describe(ClassOf<HEffectRotation>& it);

    Ref<Curve> curve = create<Curve>();  // the share of its speed, by seconds
    Vector3 valueScale{0};               // degrees a second
    bool worldSpace = false;

protected:
    void _Run(float runTime, float frameTime) override;
};

}  // namespace dorvo
