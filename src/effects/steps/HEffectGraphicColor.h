#pragma once
#include <vector>

#include "effects/steps/HEffectBase.h"
#include "engine/animation/Curve.h"

namespace dorvo {

class Graphic;

/// Sets some channels of its graphic's colour to the value of a curve.
class HEffectGraphicColor : public HEffectBase {
public:
    static void describe(ClassOf<HEffectGraphicColor>& it);

    void onCopied(const Component& original) override;

    Ref<Curve> curve = create<Curve>();
    std::vector<bool> enableWhich = std::vector<bool>(4);  // red, green, blue, alpha
    float period = 1;                                      // seconds from 0 to 1 on the curve

protected:
    void prepare() override;
    void _Run(float runTime, float frameTime) override;
    void undo() override;

private:
    Ref<Graphic> _graphic;
    Color _originValue;
};

}  // namespace dorvo
