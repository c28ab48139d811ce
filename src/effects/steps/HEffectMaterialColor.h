#pragma once
#include <vector>

#include "effects/steps/HEffectBase.h"
#include "effects/steps/OwnMaterial.h"
#include "engine/animation/Curve.h"

namespace dorvo {

/// Leads colours of its renderer's material towards `toColor`. It adds only what has changed.
class HEffectMaterialColor : public HEffectBase {
public:
    static void describe(ClassOf<HEffectMaterialColor>& it);

    void onCopied(const Component& original) override;
    void onDestroyed() override { _material.destroy(); }

    Color toColor;
    Ref<Curve> curve = create<Curve>();
    std::vector<bool> enableWhich = std::vector<bool>(4);  // red, green, blue, alpha
    float period = 1;                                      // seconds from 0 to 1 on the curve
    /// Those that the material has; a single one whether it has it or not.
    std::vector<std::string> propertyNames{"_Color", "_TintColor", "_EmisColor", "_Color2"};

protected:
    void prepare() override;
    void _Run(float runTime, float frameTime) override;
    void undo() override;

private:
    OwnMaterial _material;
    std::vector<std::pair<std::string, Color>> _originValues;
    float _beforeValue = 0;  // the curve's value at the last run
};

}  // namespace dorvo
